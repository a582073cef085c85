#include "network/http/HttpRequestObject.h"

#include <algorithm>

#include "base/log.h"
#include "files/lowerCase.h"
#include "network/http/HttpClient.h"

namespace engine {

using namespace network;

namespace {

struct Method {
    const char* name;
    HttpRequest::Type type;
};
constexpr Method methods[] = {{"GET", HttpRequest::Type::GET},
                              {"POST", HttpRequest::Type::POST},
                              {"PUT", HttpRequest::Type::PUT},
                              {"DELETE", HttpRequest::Type::DELETE}};

const Method* findMethod(const std::string& text) {
    const auto found = std::ranges::find_if(
        methods, [&](const Method& method) { return lowerCase(text).find(lowerCase(method.name)) != text.npos; });
    return found == std::end(methods) ? nullptr : found;
}

}  // namespace

void HttpRequestObject::release() {
    if (dropReference()) delete this;
}

void HttpRequestObject::sendRequest(const Request& wanted) {
    const Method* method = findMethod(wanted.method);
    if (!method) return log("ERROR:Unknown http method!");

    const auto request = RefPtr<HttpRequest>::adopt(new HttpRequest);
    static_cast<TransferOptions&>(*request) = wanted.options;
    request->type = method->type;
    request->data = wanted.body;
    request->tag = wanted.tag.value_or(std::string(method->name) + " request");
    request->readTimeOut = wanted.readTimeOut;
    request->callback = [self = RefPtr(this)](HttpClient*, HttpResponse* response) { self->onResponse(*response); };
    request->needsAnswer = bool(_nativeCallback);
    if (wanted.queued) return HttpClient::getInstance()->send(request);
    HttpClient::getInstance()->sendOnOwnThread(request);
}

void HttpRequestObject::onResponse(const HttpResponse& response) {
    const char* tag = response.request->tag.c_str();
    const bool success = response.succeeded && response.code == 200;
    const std::string& text = response.succeeded ? response.data : response.error;
    if (*tag) log("%s completed", tag);
    if (!response.succeeded) {
        log("response failed, status code:%ld, errInfo:%s", response.code, text.c_str());
    } else if (!success) {
        logError("http: 2XX response code: %ld", response.code);
    }

    if (_nativeCallback) return NativeCallback(_nativeCallback)(this, success, text);
    if (_returnsHeaders) {
        _callback.call("(Bs#ssl)", success, text.data(), std::ssize(text), tag, response.headers.c_str(),
                       response.code);
    } else {
        _callback.call("(Bs#sl)", success, text.data(), std::ssize(text), tag, response.code);
    }
}

}  // namespace engine

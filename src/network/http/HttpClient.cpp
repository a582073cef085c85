#include "network/http/HttpClient.h"

#include <memory>
#include <thread>

#include "base/log.h"
#include "base/once.h"
#include "files/FileUtils.h"
#include "network/http/Transfer.h"

namespace engine::network {

namespace {

using Type = HttpRequest::Type;

constexpr int mostOwnThreads = 4;
HttpClient* instance = nullptr;

/// A worker's copy of a request.
struct Job {
    TransferOptions options;
    Type type;
    std::string data;
    long readTimeOut;
    std::string cookieFile;
    Transfer::Sink sink;

    void setUp(Transfer& transfer) const {
        transfer.set(CURLOPT_TIMEOUT, readTimeOut);
        if (!cookieFile.empty()) {
            transfer.set(CURLOPT_COOKIEFILE, cookieFile.c_str());
            transfer.set(CURLOPT_COOKIEJAR, cookieFile.c_str());
        }
        if (type == Type::POST || type == Type::PUT) {
            transfer.set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(data.size()));
            transfer.set(CURLOPT_POSTFIELDS, data.data());
        } else {
            transfer.set(CURLOPT_FOLLOWLOCATION, 1L);
        }
        if (type == Type::PUT) transfer.set(CURLOPT_CUSTOMREQUEST, "PUT");
        if (type == Type::DELETE) transfer.set(CURLOPT_CUSTOMREQUEST, "DELETE");
    }

    HttpResponse perform() const {
        HttpResponse response;
        response.succeeded = type == Type::NONE;
        if (response.succeeded) return response;

        Transfer transfer(
            options, sink ? sink : [&](std::string_view piece) { return Transfer::collect(response.data, piece); });
        setUp(transfer);
        if (transfer.perform() == CURLE_OK) {
            response.code = transfer.status();
            response.succeeded = transfer.isStatusGood();
        }
        response.headers = transfer.headers();
        if (!response.succeeded) response.error = transfer.errorText();
        return response;
    }
};

}  // namespace

HttpClient* HttpClient::getInstance() {
    once([] { whenScriptsEnd([] { delete std::exchange(instance, nullptr); }); });
    if (!instance) instance = new HttpClient;
    return instance;
}

void HttpClient::destroyInstance() {
    const std::unique_ptr<HttpClient> client(std::exchange(instance, nullptr));
    if (!client) return;
    for (const RefPtr<HttpRequest>& request : client->_underWay.endAll()) {
        if (!request->needsAnswer) continue;
        HttpResponse failure;
        failure.request = request;
        failure.error = "The request was dropped";
        request->callback(client.get(), &failure);
    }
}

void HttpClient::send(HttpRequest* request) {
    if (request) _queue.enqueue(makeTask(*request, false));
}

void HttpClient::sendOnOwnThread(HttpRequest* request) {
    if (!request || _ownThreads >= mostOwnThreads) return send(request);
    std::thread(makeTask(*request, true)).detach();
    ++_ownThreads;
}

void HttpClient::setCookieFile(const char* path) {
    _cookieFile = path ? path : FileUtils::getInstance()->getWritablePath() + "cookieFile.txt";
}

std::function<void()> HttpClient::makeTask(HttpRequest& request, bool onOwnThread) {
    Job job{request, request.type, request.data, request.readTimeOut, _cookieFile, request.sink};
    job.options.moreCertificates = gameCertificates();
    // The errand ends with the client, so its message finds the client alive.
    return [this, onOwnThread, job = std::move(job), errand = _underWay.start(&request)] {
        errand.finish([this, onOwnThread, result = job.perform()](RefPtr<HttpRequest> asked) mutable {
            HttpResponse response = std::move(result);
            response.request = std::move(asked);
            deliver(response, onOwnThread);
        });
    };
}

void HttpClient::deliver(HttpResponse& response, bool fromOwnThread) {
    if (fromOwnThread) --_ownThreads;
    if (!response.succeeded && response.code >= 0) {
        logDebug("Curl curl_easy_getinfo failed: %s", curl_easy_strerror(CURLE_OK));
    }
    // The last thing done here: the callback may destroy the client.
    if (response.request->callback) response.request->callback(this, &response);
}

}  // namespace engine::network

#include "bindings/network/transferArguments.h"
#include "network/http/HttpClient.h"
#include "network/http/HttpRequestObject.h"
#include "script/ScriptType.h"

namespace engine {

static void sendRequest(HttpRequestObject& object, const std::string& url, const RequiredTextList& headers,
                        std::string_view body, int connectTimeOut, const std::string& method, const std::string& tag,
                        Opt<bool> simultaneous, Opt<int, 60> readTimeOut, const OptionalText& address,
                        Opt<bool, true> verify, const OptionalText& caFile, const OptionalText& proxy) {
    object.sendRequest({
        .options = {.url = url,
                    .headers = headers.texts,
                    .fallbackAddress = address.value_or(""),
                    .proxy = proxy.value_or(""),
                    .connectTimeOut = connectTimeOut,
                    .verifyPeer = verify,
                    .caFile = caFile.value_or("")},
        .method = method,
        .body = body,
        .tag = tag,
        .readTimeOut = readTimeOut,
        .queued = simultaneous,
    });
}

static constexpr ScriptMethod requestMethods[] = {
    method<"HttpRequestObject", "SetCallback",
           [](HttpRequestObject& object, PyObject* callback) { object.setCallback(ScriptCallback(callback)); }>(
        "SetCallback(callback)"),
    method<"HttpRequestObject", "SendRequest", sendRequest>(
        "SendRequest(url, headers, body, connectTimeOut, method, tag)", "simultaneous", "readTimeOut", "ip",
        "sslVerify", "sslCAFilename", "proxy"),
    function<network::HttpClient::destroyInstance>("ClearHttpClient"),
    method<"HttpRequestObject", "SetReturnHeader",
           [](HttpRequestObject& object, bool wanted) { object.setReturnHeader(wanted); }>("SetReturnHeader(wanted)"),
};

extern ScriptType cHttpRequestObject;
ScriptType cHttpRequestObject{
    .name = "CHttpRequestObject",
    .wraps = &scriptTypeOf<HttpRequestObject>,
    .methods = requestMethods,
    .creator = creator<[] { return RefPtr<HttpRequestObject>::adopt(new HttpRequestObject); }>(),
};

}  // namespace engine

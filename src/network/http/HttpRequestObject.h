#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "base/Ref.h"
#include "network/http/TransferOptions.h"
#include "script/ScriptCallback.h"

namespace engine {

namespace network {
struct HttpResponse;
}

/// Sends requests and tells one callback how each went: a script's, or a native one. It lives until the last answer.
class HttpRequestObject : public Ref {
public:
    /// Success is status 200 alone. The text is the body, or what went wrong with the transfer.
    using NativeCallback = std::function<void(HttpRequestObject* object, bool success, const std::string& text)>;

    struct Request {
        network::TransferOptions options;
        /// Any text that holds "get", "post", "put" or "delete", in any case.
        std::string method = "GET";
        std::string_view body = {};
        /// Without one: "GET request" and so on.
        std::optional<std::string> tag = {};
        int readTimeOut = 60;
        /// Waits for its turn in the client's queue, instead of getting a thread.
        bool queued = false;
    };

    void release() override;

    void setCallback(ScriptCallback callback) { _callback = std::move(callback); }
    /// In place of the script's.
    void setNativeCallback(NativeCallback callback) { _nativeCallback = std::move(callback); }
    void setReturnHeader(bool wanted) { _returnsHeaders = wanted; }
    void sendRequest(const Request& wanted);

private:
    void onResponse(const network::HttpResponse& response);

    ScriptCallback _callback;
    NativeCallback _nativeCallback;
    bool _returnsHeaders = false;
};

}  // namespace engine

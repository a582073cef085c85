#pragma once

#include <functional>
#include <string_view>

#include "base/RefProxy.h"
#include "network/http/TransferOptions.h"

namespace engine::network {

class HttpClient;
struct HttpResponse;

/// What to ask a web server. It stays on the main thread, so its callback may hold anything.
///
///     const auto request = RefPtr<HttpRequest>::adopt(new HttpRequest);
///     request->type = HttpRequest::Type::GET;
///     request->url = url;
///     request->callback = [self = RefPtr(this)](HttpClient*, HttpResponse* response) { self->take(*response); };
///     HttpClient::getInstance()->send(request);
struct HttpRequest : RefProxy, TransferOptions {
    /// NONE sends nothing, and succeeds.
    enum class Type { GET, POST, PUT, DELETE, NONE };

    Type type = Type::NONE;
    /// The body of a POST or PUT.
    std::string data;
    /// The sender's label.
    std::string tag;
    /// Seconds for the whole transfer; 0 is no limit.
    int readTimeOut = 60;
    std::function<void(HttpClient*, HttpResponse*)> callback;
    /// Takes the body of the answer as it comes, on the worker's thread, in place of the response. False ends the
    /// transfer.
    std::function<bool(std::string_view piece)> sink;
    /// For a status that scripts poll: when they destroy the client, the callback still hears of a failure.
    bool needsAnswer = false;
};

}  // namespace engine::network

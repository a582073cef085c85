#pragma once

#include "base/RefPtr.h"
#include "network/http/HttpRequest.h"

namespace engine::network {

/// What came of a request. It lives as long as the callback runs.
struct HttpResponse {
    RefPtr<HttpRequest> request;
    /// The status was from 200 to 299.
    bool succeeded = false;
    /// The status; -1 when the transfer failed, as it does from status 400 on.
    long code = -1;
    std::string data;
    /// Those of redirects too, as they came.
    std::string headers;
    std::string error;
};

}  // namespace engine::network

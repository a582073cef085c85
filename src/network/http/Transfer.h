#pragma once

#include <curl/curl.h>

#include <functional>
#include <string>
#include <string_view>

#include "network/http/TransferOptions.h"

namespace engine::network {

/// One exchange with a web server through libcurl, set up the way all of ours are: http and https only, the peer
/// checked, statuses from 400 on a failure. It is made, performed and ended on one worker thread.
class Transfer {
public:
    /// Takes a piece of the body; false ends the transfer.
    using Sink = std::function<bool(std::string_view)>;

    Transfer(const TransferOptions& options, Sink body);
    ~Transfer();
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    /// An option that libcurl refuses makes the transfer fail.
    template <typename Value>
    void set(CURLoption option, Value value) {
        if (_setUp == CURLE_OK) _setUp = curl_easy_setopt(_handle, option, value);
    }
    /// Asks `goOn` many times a second, whatever the peer or the resolver do; that may set options.
    CURLcode perform(const std::function<bool()>& goOn = {});

    /// Of the last response so far; 0 without one.
    long status() const;
    bool isStatusGood() const { return status() >= 200 && status() < 300; }
    /// A size or count; -1 while unknown.
    int64_t count(CURLINFO which) const;
    /// Those of all responses, redirects too, as they came.
    const std::string& headers() const { return _headers; }
    std::string errorText() const { return _error; }

    /// For sinks that keep what they get: false when the peer sends more than memory should be asked for.
    static bool collect(std::string& all, std::string_view piece);

private:
    void setList(CURLoption option, curl_slist*& list, const std::vector<std::string>& lines);
    void setTrust(const TransferOptions& options);
    CURLcode run(const std::function<bool()>& goOn);

    CURL* _handle = nullptr;
    CURLcode _setUp = CURLE_FAILED_INIT;
    curl_slist* _requestHeaders = nullptr;
    curl_slist* _detour = nullptr;
    std::string _fallbackRoute;  // Empty when there is none, or it is taken already.
    Sink _bodySink;
    Sink _headerSink;
    std::string _headers;
    char _error[CURL_ERROR_SIZE] = {};
};

}  // namespace engine::network

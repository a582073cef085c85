#include "network/http/Transfer.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <memory>
#include <utility>

#include "files/plainFiles.h"

namespace engine::network {

namespace {

constexpr int longestWaitMilliseconds = 20;

// The TLS library takes itself apart when the process exits, under the feet of threads that nobody waits for. So the
// exit first breaks off the transfers that run, which takes one short wait, and lets no new one begin.
std::atomic<bool> processEnds = false;
std::atomic<int> openTransfers = 0;

void breakOffAllTransfers() {
    processEnds = true;
    for (int open; (open = openTransfers) != 0;) openTransfers.wait(open);
}

CURL* makeHandle() {
    if (processEnds) return nullptr;
    static const bool ready =
        curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK && std::atexit(breakOffAllTransfers) == 0;
    return ready ? curl_easy_init() : nullptr;
}

size_t passToSink(char* bytes, size_t, size_t count, void* sink) {
    return (*static_cast<Transfer::Sink*>(sink))({bytes, count}) ? count : CURL_WRITEFUNC_ERROR;
}

std::string hostOf(const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
    char* host = nullptr;
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), CURLU_GUESS_SCHEME) != CURLUE_OK) return "";
    if (curl_url_get(parts.get(), CURLUPART_HOST, &host, 0) != CURLUE_OK) return "";
    return std::unique_ptr<char, decltype(&curl_free)>(host, curl_free).get();
}

/// As libcurl wants it: "host:port:address:port", where a port left out is the URL's.
std::string routeOf(const std::string& url, std::string address) {
    if (std::ranges::count(address, ':') > 1 && address.front() != '[') address = "[" + address + "]";
    const bool namesPort = address.back() != ']' && address.find(':') != address.npos;
    return hostOf(url) + "::" + address + (namesPort ? "" : ":");
}

}  // namespace

Transfer::Transfer(const TransferOptions& options, Sink body)
    : _bodySink(std::move(body)), _headerSink([this](std::string_view line) { return collect(_headers, line); }) {
    ++openTransfers;
    _handle = makeHandle();
    if (!_handle) return;
    _setUp = CURLE_OK;
    set(CURLOPT_ERRORBUFFER, _error);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // Else breaking off waits for the resolver.
    set(CURLOPT_URL, options.url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_ACCEPT_ENCODING, "");
    set(CURLOPT_FAILONERROR, 1L);
    set(CURLOPT_CONNECTTIMEOUT, static_cast<long>(options.connectTimeOut));
    set(CURLOPT_LOW_SPEED_LIMIT, options.stallTimeOut > 0 ? 1L : 0L);
    set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(options.stallTimeOut));
    set(CURLOPT_WRITEFUNCTION, passToSink);
    set(CURLOPT_WRITEDATA, &_bodySink);
    set(CURLOPT_HEADERFUNCTION, passToSink);
    set(CURLOPT_HEADERDATA, &_headerSink);
    setList(CURLOPT_HTTPHEADER, _requestHeaders, options.headers);
    setTrust(options);
    if (!options.proxy.empty()) set(CURLOPT_PROXY, options.proxy.c_str());
    if (!options.fallbackAddress.empty()) _fallbackRoute = routeOf(options.url, options.fallbackAddress);
}

Transfer::~Transfer() {
    curl_easy_cleanup(_handle);
    curl_slist_free_all(_requestHeaders);
    curl_slist_free_all(_detour);
    --openTransfers;
    openTransfers.notify_all();
}

void Transfer::setList(CURLoption option, curl_slist*& list, const std::vector<std::string>& lines) {
    for (const std::string& line : lines) {
        if (!line.empty()) list = curl_slist_append(list, line.c_str());
    }
    if (list) set(option, list);
}

void Transfer::setTrust(const TransferOptions& options) {
    set(CURLOPT_SSL_VERIFYPEER, options.verifyPeer ? 1L : 0L);
    set(CURLOPT_SSL_VERIFYHOST, options.verifyPeer ? 2L : 0L);
    if (!options.verifyPeer) return;
    if (!options.caFile.empty()) set(CURLOPT_CAINFO, options.caFile.c_str());
    if (options.moreCertificates.empty()) return;

    // Certificates in memory take the place of the file, so they must include it.
    const char* file = options.caFile.c_str();
    if (options.caFile.empty()) curl_easy_getinfo(_handle, CURLINFO_CAINFO, &file);
    std::string all = readPlainFile(file ? file : "").value_or("") + "\n" + options.moreCertificates;
    curl_blob blob{all.data(), all.size(), CURL_BLOB_COPY};
    set(CURLOPT_CAINFO_BLOB, &blob);
}

CURLcode Transfer::perform(const std::function<bool()>& goOn) {
    const CURLcode code = run(goOn);
    // After a response it is a redirect's host that is unknown, for which the fallback doesn't stand.
    if (code != CURLE_COULDNT_RESOLVE_HOST || _fallbackRoute.empty() || !_headers.empty()) return code;
    setList(CURLOPT_CONNECT_TO, _detour, {std::exchange(_fallbackRoute, "")});
    return run(goOn);
}

CURLcode Transfer::run(const std::function<bool()>& goOn) {
    _headers.clear();
    if (_setUp != CURLE_OK) return _setUp;
    const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> driver(curl_multi_init(), curl_multi_cleanup);
    if (curl_multi_add_handle(driver.get(), _handle) != CURLM_OK) return CURLE_FAILED_INIT;

    for (int running = 1; curl_multi_perform(driver.get(), &running) == CURLM_OK;) {
        if (processEnds || (goOn && !goOn()) || !running) break;
        curl_multi_poll(driver.get(), nullptr, 0, longestWaitMilliseconds, nullptr);
    }
    int moreMessages = 0;
    const CURLMsg* ended = curl_multi_info_read(driver.get(), &moreMessages);
    const CURLcode code = ended ? ended->data.result : CURLE_ABORTED_BY_CALLBACK;
    curl_multi_remove_handle(driver.get(), _handle);
    return code;
}

long Transfer::status() const {
    long status = 0;
    curl_easy_getinfo(_handle, CURLINFO_RESPONSE_CODE, &status);
    return status;
}

int64_t Transfer::count(CURLINFO which) const {
    curl_off_t count = -1;
    curl_easy_getinfo(_handle, which, &count);
    return count;
}

bool Transfer::collect(std::string& all, std::string_view piece) {
    constexpr size_t most = 512 << 20;
    if (all.size() + piece.size() > most) return false;
    all += piece;
    return true;
}

}  // namespace engine::network

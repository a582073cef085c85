#include "network/http/FileTransfer.h"

#include <cerrno>
#include <filesystem>

#include "base/log.h"
#include "base/utils.h"

namespace engine::network {

using namespace std::chrono_literals;

static constexpr const char* nameless = "download.temp";
static constexpr long rangeNotSatisfiable = 416;

static std::string safeName(std::string_view wanted) {
    const std::string name = GetFileNamePart(std::string(wanted.substr(0, wanted.find('\0'))));
    return name == "." || name == ".." ? "" : name;
}

static std::string nameInUrl(const std::string& url) {
    const size_t last = url.find_last_of("/:");
    const std::string name = last == url.npos ? "" : safeName(url.substr(last + 1));
    return name.find('.') == name.npos ? nameless : name;
}

/// Empty when the text doesn't hold the mark.
static std::string_view behind(std::string_view text, std::string_view mark) {
    const size_t place = text.find(mark);
    return place == text.npos ? "" : text.substr(place + mark.size());
}

std::string FileTransfer::nameInHeaders(std::string_view headers) {
    const std::string_view value = behind(headers, "Content-Disposition:");
    std::string_view name = behind(value.substr(0, value.find_first_of("\r\n")), "filename=");
    if (name.starts_with('"')) name.remove_prefix(1);
    return safeName(name.substr(0, name.find_first_of("\";")));
}

FileTransfer::Result FileTransfer::download(const FileOrder& order, Start start, const Watcher& watcher) {
    return watcher.isCancelled() ? Result() : FileTransfer(order, watcher).run(start);
}

FileTransfer::FileTransfer(const FileOrder& order, const Watcher& watcher)
    : _order(order),
      _watcher(watcher),
      _folder(order.folder.ends_with('/') || order.folder.ends_with('\\') ? order.folder : order.folder + "/"),
      _name(order.name.empty() ? nameInUrl(order.options.url) : order.name),
      _temporaryPath(_folder + _name + temporaryEnding),
      _transfer(order.options, [this](std::string_view piece) { return write(piece); }) {
    _transfer.set(CURLOPT_CONNECTTIMEOUT, 10L);
    _transfer.set(CURLOPT_FOLLOWLOCATION, 1L);
    // Later versions spell the header with the file's name in lower case.
    _transfer.set(CURLOPT_HTTP_VERSION, static_cast<long>(CURL_HTTP_VERSION_1_1));
    limitSpeed(order.maxSpeed);
}

void FileTransfer::limitSpeed(int64_t bytesPerSecond) {
    _maxSpeed = bytesPerSecond;
    const bool limited = bytesPerSecond > 0;
    _transfer.set(CURLOPT_MAX_RECV_SPEED_LARGE, static_cast<curl_off_t>(limited ? bytesPerSecond : 0));
    // Ten seconds without a byte end the transfer, unless it is we who hold it back.
    _transfer.set(CURLOPT_LOW_SPEED_LIMIT, limited ? 0L : 1L);
    _transfer.set(CURLOPT_LOW_SPEED_TIME, limited ? 0L : 10L);
}

FileTransfer::Result FileTransfer::run(Start start) {
    Result result;
    result.name = _name;
    // What a nameless download left behind may be the beginning of any file.
    if (start == Start::WHERE_IT_STOPPED && _name != nameless) {
        std::error_code missing;
        const auto size = std::filesystem::file_size(_temporaryPath, missing);
        if (!missing) result.resumedAt = static_cast<int64_t>(size);
    }

    result.code = fetchFrom(result.resumedAt);
    result.rangeWasRefused = _transfer.status() == rangeNotSatisfiable;
    if (result.rangeWasRefused || result.code == CURLE_RANGE_ERROR) {
        if (std::remove(_temporaryPath.c_str()) != 0) result.undeleted = _temporaryPath;
        result.code = fetchFrom(0);
    }
    if (result.code == CURLE_OK || result.code == CURLE_HTTP_RETURNED_ERROR) result.status = _transfer.status();
    result.error = _transfer.errorText();
    if (result.code == CURLE_OK && _transfer.isStatusGood()) keep(result);
    return result;
}

CURLcode FileTransfer::fetchFrom(int64_t offset) {
    _file.reset();
    _offset = offset;
    _transfer.set(CURLOPT_RESUME_FROM_LARGE, static_cast<curl_off_t>(offset));
    // The offset counts the file's bytes, a range those of the compressed stream.
    _transfer.set(CURLOPT_ACCEPT_ENCODING, offset > 0 ? nullptr : "");
    const CURLcode code = _transfer.perform([this] { return goOn(); });
    // libcurl takes a whole file of just the size we have for the one we have.
    return code == CURLE_OK && offset > 0 && !_file && _transfer.status() == 200 ? CURLE_RANGE_ERROR : code;
}

bool FileTransfer::openFile() {
    if (!_file) _file.reset(std::fopen(_temporaryPath.c_str(), _offset > 0 ? "abe" : "wbe"));
    return bool(_file);
}

bool FileTransfer::write(std::string_view piece) {
    // The page of another status must not become the beginning of the file.
    if (!_file && !_transfer.isStatusGood()) return true;
    return openFile() && std::fwrite(piece.data(), 1, piece.size(), _file.get()) == piece.size();
}

bool FileTransfer::goOn() {
    const int64_t wanted = _watcher.newMaxSpeed ? _watcher.newMaxSpeed() : 0;
    if (wanted > 0 && wanted != _maxSpeed) limitSpeed(wanted);
    if (_file) reportProgress();
    return !_watcher.isCancelled();
}

void FileTransfer::reportProgress() {
    const auto now = std::chrono::steady_clock::now();
    if (_lastReport && now - *_lastReport < 500ms) return;
    const int64_t total = _transfer.count(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T);
    const int64_t received = _transfer.count(CURLINFO_SIZE_DOWNLOAD_T);
    if (received <= 0 || received > total) return;
    _lastReport = now;
    _watcher.progress(_offset + total, _offset + received);
}

void FileTransfer::keep(Result& result) {
    std::string name = _order.name.empty() ? nameInHeaders(_transfer.headers()) : "";
    if (name.empty()) name = _name;
    // An empty body has opened no file yet.
    result.succeeded = openFile() && std::fclose(_file.release()) == 0 &&
                       std::rename(_temporaryPath.c_str(), (_folder + name).c_str()) == 0;
    if (result.succeeded) {
        result.name = name;
    } else {
        const std::string reason = std::generic_category().message(errno);
        result.code = CURLE_WRITE_ERROR;
        result.error = "Can't save " + name + ": " + reason;
    }
}

void FileTransfer::Result::writeToLog() const {
    if (resumedAt > 0) logDebug("download tmpFileSize:%ld", resumedAt);
    if (rangeWasRefused) {
        log("ERROR:download failed: %s", curl_easy_strerror(CURLE_HTTP_RETURNED_ERROR));
        log("ERROR:meet a 416 err,now delete the .tmp file and try download again!");
    }
    if (!undeleted.empty()) logError("ERROR:delete file:%s failed", undeleted.c_str());
    if (rangeWasRefused && code == CURLE_OK) log("response code: %ld", rangeNotSatisfiable);
    if (code != CURLE_OK) log("ERROR:download failed: %s", curl_easy_strerror(code));
    if (code == CURLE_HTTP_RETURNED_ERROR) logDebug("response code: %ld", status);
    if (code == CURLE_OK && !succeeded) logDebug("Curl curl_easy_getinfo failed: %s", curl_easy_strerror(code));
}

}  // namespace engine::network

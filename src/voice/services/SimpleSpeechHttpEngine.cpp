#include "voice/services/SimpleSpeechHttpEngine.h"

#include "base/RefPtr.h"
#include "base/log.h"
#include "base/once.h"
#include "base/utils.h"
#include "files/FileReplacement.h"
#include "files/MD5.h"
#include "network/http/HttpClient.h"
#include "network/whenScriptsEnd.h"
#include "script/PythonHold.h"
#include "voice/messages/SimpleSpeechEngine.h"
#include "voice/messages/voiceFiles.h"
#include "voice/services/serviceReplies.h"

namespace engine {

using namespace network;

namespace {

SimpleSpeechHttpEngine* carrier = nullptr;

constexpr size_t largestDownload = 16 << 20;

const std::string boundary = "---------------------------7da32cc300f0";

std::string UrlEscape(std::string_view text) {
    constexpr std::string_view reserved = "!*'();:@&=+$,/?%#[]~\t", digits = "0123456789ABCDEF";
    std::string escaped;
    for (const char letter : text) {
        if (reserved.find(letter) == reserved.npos) {
            escaped += letter;
        } else {
            escaped += {'%', digits[letter >> 4], digits[letter & 15]};
        }
    }
    return escaped;
}

/// For the log, where a URL shall not be read at a glance. Its query, which may hold a secret, is left out.
std::string unreadable(std::string_view url) {
    const bool secure = url.starts_with("https://");
    if (!secure && !url.starts_with("http://")) return "";
    std::string text(1, secure ? 'S' : 'H');
    for (const char letter : url.substr(0, url.find('?')).substr(secure ? 8 : 7, 1022))
        text += static_cast<char>(letter + 1);
    return text;
}

/// 0 for a file that can be sent.
int checkFileExist(const std::string& path) {
    constexpr int codeBase = -1000;
    if (path.empty()) return codeBase - 1;
    const std::optional<VoiceFileFault> fault = findVoiceFileFault(path);
    if (!fault) return 0;
    logError("checkFileExist error=[%s], %s", fault->reason, GetFileNamePart(path).c_str());
    return codeBase + fault->code;
}

bool passesRecordCheck(const std::string& path, const char* complaint) {
    const RecordInfo record = SimpleSpeechEngine::getInstance()->getRecordInfo(path);
    if (SimpleSpeechEngine::checkRecordFile(path, record)) return true;
    logError("%s err=%s, length=%lu", complaint, GetFileNamePart(path).c_str(),
             static_cast<unsigned long>(record.endTime - record.startTime));
    return false;
}

std::string formWith(const std::string& key, const std::string& file) {
    const std::string partStart = "--" + boundary + "\r\nContent-Disposition: form-data; name=";
    return partStart + "\"tempFile\"; filename=\"" + key + ".mqza\"\r\nContent-Type: text/plain\r\n\r\n" + file +
           "\r\n" + partStart + "\"Submit\"\r\n\r\nupload\r\n--" + boundary + "--\r\n";
}

}  // namespace

SimpleSpeechHttpEngine* SimpleSpeechHttpEngine::getInstance() {
    once([] { whenScriptsEnd(destroyInstance); });
    if (!carrier) carrier = new SimpleSpeechHttpEngine;
    return carrier;
}

void SimpleSpeechHttpEngine::destroyInstance() {
    RefPtr<SimpleSpeechHttpEngine>::adopt(std::exchange(carrier, nullptr));
}

SimpleSpeechHttpEngine::~SimpleSpeechHttpEngine() {
    if (!_callbackObject) return;
    const PythonHold hold;
    _callbackObject = {};
}

// --- Uploads ---

bool SimpleSpeechHttpEngine::upload(const std::string& path, const std::string& url) {
    log("upload file=%s,%s", GetFileNamePart(path).c_str(), unreadable(url).c_str());
    return waitForRecording(path, url) || (passesRecordCheck(path, "upload file") && startUpload(path, url));
}

int SimpleSpeechHttpEngine::uploadEx(const std::string& path, const std::string& url) {
    log("uploadEx file=%s", GetFileNamePart(path).c_str());
    if (waitForRecording(path, url)) return 0;
    if (const int code = checkFileExist(path)) return code;
    return startUpload(path, url) ? 0 : FAILED;
}

bool SimpleSpeechHttpEngine::waitForRecording(const std::string& path, const std::string& url) {
    if (SimpleSpeechEngine::getInstance()->getRecordInfo(path).state != RecordInfo::NOT_YET_SAVED) return false;
    _uploads[path] = {WAITING, url};
    return true;
}

int SimpleSpeechHttpEngine::getUploadStatus(const std::string& path) {
    const auto found = _uploads.find(path);
    if (found == _uploads.end()) return WAITING;
    Transfer& upload = found->second;
    if (upload.status != WAITING || waitForRecording(path, upload.url)) return upload.status;

    const std::string url = std::exchange(upload.url, "");
    // When the recording wasn't saved, an older one may still be there.
    const bool isSaved = SimpleSpeechEngine::getInstance()->getRecordInfo(path).state == RecordInfo::SAVED;
    upload.status = isSaved && passesRecordCheck(path, "upload file 2") ? checkFileExist(path) : FAILED;
    if (upload.status != WAITING) return upload.status;
    const bool started = startUpload(path, url);
    upload.url.clear();
    return started ? WAITING : FAILED;
}

std::string SimpleSpeechHttpEngine::getUploadUrl(const std::string& path) const {
    const auto found = _uploads.find(path);
    return found == _uploads.end() ? "" : found->second.url;
}

bool SimpleSpeechHttpEngine::startUpload(const std::string& path, const std::string& url) {
    log("platform_upload=%s", GetFileNamePart(path).c_str());
    const std::string file = readVoiceFile(path);
    _uploads[path] = {file.empty() ? FAILED : UNDER_WAY, url};
    if (file.empty()) {
        log("platform_upload error=[file can not read]");
        return false;
    }

    const std::string key = MD5(file).toString();
    const auto request = RefPtr<HttpRequest>::adopt(new HttpRequest);
    request->type = HttpRequest::Type::POST;
    request->url = url + "&key=" + key;
    request->headers = {"Content-Type: multipart/form-data; boundary=" + boundary};
    request->data = formWith(key, file);
    request->tag = path;
    request->needsAnswer = true;
    request->callback = [self = RefPtr(this), path](HttpClient*, HttpResponse* response) {
        self->onUpload(path, *response);
    };
    HttpClient::getInstance()->send(request);
    return true;
}

void SimpleSpeechHttpEngine::onUpload(const std::string& path, const HttpResponse& response) {
    const std::string name = GetFileNamePart(path);
    const std::optional<UploadReply> reply = readUploadReply(response.data);
    Transfer& upload = _uploads[path];
    if (response.code != 200) {
        logError("UploadRequestCallback=%s, error=[code:%ld]", name.c_str(), response.code);
        upload = {UPLOAD_BROKE};
    } else if (reply && reply->status == 0) {
        upload = {DONE, reply->url};
        return log("onUpload success=[%s,%s]", name.c_str(), unreadable(reply->url).c_str());
    } else {
        if (reply) log("UploadRequestCallback=%s, error=%d", name.c_str(), reply->status);
        upload = {FAILED};
    }
    logError("onUpload error=[%s,%d]", name.c_str(), upload.status);
}

// --- Downloads ---

void SimpleSpeechHttpEngine::download(const std::string& path, const std::string& url) {
    log("download file=%s", GetFileNamePart(path).c_str());
    startDownload(path, url);
    log("download end");
}

void SimpleSpeechHttpEngine::downloadEx(const std::string& path, const std::string& url) {
    log("downloadEx file=%s", GetFileNamePart(path).c_str());
    startDownload(path, url);
    log("downloadEx end");
}

int SimpleSpeechHttpEngine::getDownloadStatus(const std::string& path) {
    const auto found = _downloads.find(path);
    if (found != _downloads.end() && found->second.status != WAITING) return found->second.status;
    log("err getDownloadStatus=%s", GetFileNamePart(path).c_str());
    if (found != _downloads.end()) startDownload(path, std::string(found->second.url));
    return WAITING;
}

void SimpleSpeechHttpEngine::clearDownloadStatus(const std::string& path) {
    if (const auto found = _downloads.find(path); found != _downloads.end()) found->second.status = WAITING;
}

void SimpleSpeechHttpEngine::startDownload(const std::string& path, const std::string& url) {
    _downloads[path] = {UNDER_WAY, url};
    const size_t nameStart = url.find_last_of("/\\") + 1;
    const auto request = RefPtr<HttpRequest>::adopt(new HttpRequest);
    request->type = HttpRequest::Type::GET;
    request->url = url.substr(0, nameStart) + UrlEscape(url.substr(nameStart));
    request->headers = {"Accept-Charset: utf-8", "Connection:Close"};
    request->connectTimeOut = request->stallTimeOut = 60;
    request->readTimeOut = _outTime;
    request->needsAnswer = true;
    const auto file = std::make_shared<FileReplacement>(path);
    request->sink = [file, room = largestDownload](std::string_view piece) mutable {
        if (piece.size() > room) return false;
        room -= piece.size();
        return file->write(piece);
    };
    request->callback = [self = RefPtr(this), path, file](HttpClient*, HttpResponse* response) {
        const bool hasCome = response->succeeded && response->code == 200;
        self->onDownload(path, !file->ok() ? FAILED : !hasCome ? DOWNLOAD_BROKE : file->finish() ? DONE : FAILED);
    };
    HttpClient::getInstance()->sendOnOwnThread(request);
}

void SimpleSpeechHttpEngine::onDownload(const std::string& path, int status) {
    Transfer& download = _downloads[path];
    download.status = status;
    if (status == DONE) return;
    logError("onDownload error=[%s,%s,%d]", GetFileNamePart(path).c_str(), unreadable(download.url).c_str(), status);
}

}  // namespace engine

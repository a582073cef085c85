#include "voice/services/VoiceRecognitionEngine.h"

#include <ctime>
#include <filesystem>

#include "base/RefPtr.h"
#include "base/log.h"
#include "base/once.h"
#include "base/utils.h"
#include "files/FileUtils.h"
#include "files/plainFiles.h"
#include "files/replaceFile.h"
#include "network/http/HttpClient.h"
#include "network/whenScriptsEnd.h"
#include "voice/services/SimpleVoiceRecognitionEngine.h"
#include "voice/services/serviceReplies.h"
#include "voice/voiceSetting.h"

namespace engine {

using namespace network;

namespace {

VoiceRecognitionEngine* cloudRecognition = nullptr;

constexpr int64_t tokenLife = 20 * 24 * 60 * 60;

std::filesystem::path tokenFile() {
    return std::filesystem::path(FileUtils::getInstance()->getResourceRootPath()) / "ini/vrtoken2.ini";
}

}  // namespace

VoiceRecognitionEngine* VoiceRecognitionEngine::getInstance() {
    once([] { whenScriptsEnd(destroyInstance); });
    if (!cloudRecognition) cloudRecognition = new VoiceRecognitionEngine;
    return cloudRecognition;
}

void VoiceRecognitionEngine::destroyInstance() {
    RefPtr<VoiceRecognitionEngine>::adopt(std::exchange(cloudRecognition, nullptr));
}

VoiceRecognitionEngine::VoiceRecognitionEngine()
    : token(voiceSetting("Token")),
      clientUrl(voiceSetting("ClientUrl")),
      clientId(voiceSetting("ClientId")),
      clientSecret(voiceSetting("ClientSecret")) {
    url = voiceSetting("Url");
    cuid = "9991pizgon";
    language = "zh";
    if (!clientUrl.empty()) clientUrl += "?grant_type=client_credentials";
    getTokenFromFile();
}

// --- Recognising ---

int VoiceRecognitionEngine::startVR(const std::string& path) {
    log("startVR=%s,%d", GetFileNamePart(path).c_str(), _tokenState);
    const int reason = reasonToWait();
    if (!reason) return upload(path);
    _waitingPaths.insert(path);
    if (_tokenState != REQUESTED) requestToken();
    return reason;
}

/// 0 for none. Scripts see the numbers.
int VoiceRecognitionEngine::reasonToWait() const {
    if (!vrUrl.empty()) return 0;
    if (_tokenState != USABLE) return _tokenState;
    if (_tokenTime == 0) return 3;
    return _tokenTime != -1 && _tokenTime <= std::time(nullptr) - tokenLife ? 4 : 0;
}

int VoiceRecognitionEngine::upload(const std::string& path) {
    log("startVR tag=%s,vrurl=%s,url=%s", nextTag(path).c_str(), withoutSecrets(vrUrl).c_str(),
        withoutSecrets(url).c_str());
    return post(path, vrUrl.empty() ? url + "?lan=" + language + "&cuid=" + cuid + "&token=" + token : vrUrl,
                {isPcm(path) ? "Content-Type: audio/pcm; rate=8000" : "Content-Type: audio/amr; rate=8000"});
}

std::optional<std::string> VoiceRecognitionEngine::onVRResult(const std::string& name, const HttpResponse& response) {
    if (response.code != 200) {
        logError("onVRResult code error=[%s,%ld,%s]", name.c_str(), response.code, response.error.c_str());
        return {};
    }
    log("onVRResult=%s,%s", name.c_str(), response.data.c_str());
    if (SimpleVoiceRecognitionEngine::vrType == SimpleVoiceRecognitionEngine::WHOLE_REPLY) return response.data;

    const RecognitionReply reply = readRecognitionReply(response.data);
    if (reply.tokenWasRefused && _tokenState == USABLE) _tokenState = NEEDED;
    return reply.text;
}

// --- The token ---

void VoiceRecognitionEngine::setTokenTime(int64_t time) {
    _tokenTime = time;
    _tokenState = USABLE;
}

void VoiceRecognitionEngine::requestToken() {
    log("requestToken");
    if (clientUrl.empty()) return onTokenResponse({});
    _tokenState = REQUESTED;
    const auto request = RefPtr<HttpRequest>::adopt(new HttpRequest);
    request->type = HttpRequest::Type::GET;
    request->url = clientUrl + "&client_id=" + clientId + "&client_secret=" + clientSecret;
    request->tag = "requestToken";
    request->connectTimeOut = request->readTimeOut = timeLimit;
    request->needsAnswer = true;
    request->callback = [self = RefPtr(this)](HttpClient*, HttpResponse* response) {
        self->onTokenResponse(*response);
    };
    HttpClient::getInstance()->send(request);
}

void VoiceRecognitionEngine::onTokenResponse(const HttpResponse& response) {
    const std::string given = response.code == 200 ? readTokenReply(response.data) : "";
    const std::set<std::string> paths = std::exchange(_waitingPaths, {});
    if (given.empty()) {
        logError("requestToken error=[no token, code:%ld]", response.code);
        _tokenState = NEEDED;
        for (const std::string& path : paths) report(path, {});
        return;
    }
    token = given;
    setTokenTime(std::time(nullptr));
    saveTokenToFile();
    for (const std::string& path : paths) startVR(path);
}

void VoiceRecognitionEngine::getTokenFromFile() {
    const std::string content = readPlainFile(tokenFile()).value_or("");
    const size_t blank = content.find(' ');
    if (blank == content.npos) return;
    setTokenTime(std::strtoll(content.c_str(), nullptr, 10));
    token = content.substr(blank + 1);
    log("getTokenFromFile=%lu ***", static_cast<unsigned long>(_tokenTime));
}

void VoiceRecognitionEngine::saveTokenToFile() const {
    log("saveTokenToFile=%lu ***", static_cast<unsigned long>(_tokenTime));
    std::error_code ignored;  // The token serves this run even when it can't be kept.
    std::filesystem::create_directories(tokenFile().parent_path(), ignored);
    replaceFile(tokenFile(), std::to_string(_tokenTime) + " " + token, 0600);
}

}  // namespace engine

#include "voice/services/SimpleVoiceRecognitionEngine.h"

#include "base/RefPtr.h"
#include "base/log.h"
#include "base/once.h"
#include "base/utils.h"
#include "network/whenScriptsEnd.h"
#include "voice/messages/SimpleSpeechEngine.h"
#include "voice/services/NuanceEngine.h"
#include "voice/services/VoiceRecognitionEngine.h"

namespace engine {

static SimpleVoiceRecognitionEngine* recognizer = nullptr;

SimpleVoiceRecognitionEngine* SimpleVoiceRecognitionEngine::getInstance() {
    once([] { whenScriptsEnd(destroyInstance); });
    if (!recognizer) recognizer = new SimpleVoiceRecognitionEngine;
    return recognizer;
}

void SimpleVoiceRecognitionEngine::destroyInstance() {
    RefPtr<SimpleVoiceRecognitionEngine>::adopt(std::exchange(recognizer, nullptr));
}

Recognizer& SimpleVoiceRecognitionEngine::getSelected() {
    if (vrSelect == DICTATION) return *NuanceEngine::getInstance();
    return *VoiceRecognitionEngine::getInstance();
}

int SimpleVoiceRecognitionEngine::startVR(const std::string& path) {
    log("startVR=%s", GetFileNamePart(path).c_str());
    _logText.clear();
    removeVR(path);
    return sendWhenSaved(path);
}

int SimpleVoiceRecognitionEngine::sendWhenSaved(const std::string& path) {
    const RecordInfo record = SimpleSpeechEngine::getInstance()->getRecordInfo(path);
    Status& status = _requests[path].status;
    // When the recording wasn't saved, an older one may still be there.
    const bool isLost = status == WAITING && record.state == RecordInfo::NEVER_RECORDED;
    if (isLost || !SimpleSpeechEngine::checkRecordFile(path, record)) {
        status = FAILED;
        return -1;
    }
    status = record.state == RecordInfo::NOT_YET_SAVED ? WAITING : SENT;
    if (status == WAITING) return 0;
    log("platform_startVR=%s", GetFileNamePart(path).c_str());
    return getSelected().startVR(path);
}

int SimpleVoiceRecognitionEngine::getVRStatus(const std::string& path) {
    _logText.clear();
    const auto found = _requests.find(path);
    const Status status = found == _requests.end() ? UNKNOWN : found->second.status;
    if (status == WAITING) sendWhenSaved(path);
    if (status == RECOGNISED || status == FAILED) log("getVRStatus:%s,%d!", path.c_str(), status);
    return status;
}

std::string SimpleVoiceRecognitionEngine::getVRResult(const std::string& path) {
    _logText.clear();
    const auto found = _requests.find(path);
    return found == _requests.end() ? "" : found->second.text;
}

void SimpleVoiceRecognitionEngine::onResult(const std::string& path, const std::optional<std::string>& text) {
    const Request& request = _requests[path] = {text ? RECOGNISED : FAILED, text.value_or("")};
    _logText += "cb:" + std::to_string(request.status) + ", vr:" + request.text + "!\r\n";
}

}  // namespace engine

#include "voice/link/RealtimeSpeechEngine.h"

#include <cstdlib>

#include "base/log.h"

namespace engine {

RealtimeSpeechEngine* RealtimeSpeechEngine::getInstance() {
    static auto* const instance = new RealtimeSpeechEngine;
    return instance;
}

int RealtimeSpeechEngine::startSpeech() {
    log("startSpeech 2");
    log("startSpeech=%s,%d,%ld,%s,%d,%d,%d,***", ip.c_str(), port, std::strtol(username.c_str(), nullptr, 10),
        username.c_str(), channelServerId, gameServerId, channelId);
    return NOT_AVAILABLE;
}

int RealtimeSpeechEngine::stopSpeech() {
    log("stopSpeech");
    if (username.empty()) return -1;
    username.clear();
    return 1;
}

int RealtimeSpeechEngine::setAudioServerList(std::map<std::string, int> servers) {
    log("RealtimeSpeechEngine::setAudioServerList");
    _audioServers = std::move(servers);
    logError("setAudioServerList platform_setAudioServerList err=%d", NOT_AVAILABLE);
    return NOT_AVAILABLE;
}

}  // namespace engine

#pragma once

#include <map>
#include <string>

#include "base/Ref.h"
#include "voice/voiceSetting.h"

namespace engine {

/// The settings of live voice chat. A desktop has no layer that carries live voice: starting fails, so that the status
/// never changes and every operation on a running chat is refused. It lives as long as the process.
class RealtimeSpeechEngine : public Ref {
public:
    static constexpr int NOT_AVAILABLE = -1;

    static RealtimeSpeechEngine* getInstance();

    int startSpeech();
    /// Forgets the user name: 1, or -1 without one.
    int stopSpeech();
    int setAudioServerList(std::map<std::string, int> servers);

    std::string username = voiceSetting("UserName");
    std::string password = voiceSetting("Password");
    std::string ip = voiceSetting("Ip");
    int port = 8512;
    int channelServerId = 1010;
    int gameServerId = 3010;
    int channelId = 100;
    int netType = 0;

private:
    std::map<std::string, int> _audioServers;
};

}  // namespace engine

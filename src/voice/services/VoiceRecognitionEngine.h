#pragma once

#include <cstdint>
#include <set>

#include "voice/services/Recognizer.h"

namespace engine {

/// The cloud service, which wants an access token. That is fetched with a client id and secret, kept in a file, and
/// renewed when it is old or refused; files wait for it.
class VoiceRecognitionEngine : public Recognizer {
public:
    static VoiceRecognitionEngine* getInstance();
    static void destroyInstance();

    int startVR(const std::string& path) override;

    /// Seconds since the epoch; with -1 the token never gets old. Setting it makes the token count as usable.
    int64_t getTokenTime() const { return _tokenTime; }
    void setTokenTime(int64_t time);

    std::string token;
    std::string clientUrl, clientId, clientSecret;
    /// When set: the whole address of every request, and no token is needed.
    std::string vrUrl;

private:
    enum TokenState { USABLE = 0, NEEDED = 1, REQUESTED = 2 };

    VoiceRecognitionEngine();
    int reasonToWait() const;
    int upload(const std::string& path);
    std::optional<std::string> onVRResult(const std::string& name, const network::HttpResponse& response) override;
    void requestToken();
    void onTokenResponse(const network::HttpResponse& response);
    void getTokenFromFile();
    void saveTokenToFile() const;

    int64_t _tokenTime = 42334415;
    TokenState _tokenState = NEEDED;
    std::set<std::string> _waitingPaths;
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <string>

#include "platform/ApplicationProtocol.h"

namespace engine {

/// The program's main loop: a frame, the window's events, a sleep for the rest of the frame's time.
class Application : public ApplicationProtocol {
public:
    static Application* getInstance() { return static_cast<Application*>(ApplicationProtocol::getInstance()); }

    /// Runs until the window closes; the result is the process's exit status.
    int run();

    void setAnimationInterval(float seconds) override;
    int64_t getFrameInterval() const { return _frameInterval; }
    void requestRestart() override { _restartRequested = true; }

    /// A number scripts know the player's first preferred language by; English for the ones it doesn't know.
    int getCurrentLanguage() const;
    /// Two letters, such as "de".
    std::string getCurrentLanguageCode() const;
    int getTargetPlatform() const { return 2; }
    std::string getVersion() const;
    bool openURL(const std::string& address) const;

protected:
    virtual void initGLContextAttrs() {}

private:
    void sleepUntilNextFrame();
    void shutDown();

    /// Milliseconds.
    int64_t _frameInterval = 33;
    /// When the last turn of the loop ended, in milliseconds of the monotonic clock; 0 before the first.
    int64_t _lastTurn = 0;
    bool _restartRequested = false;
};

}  // namespace engine

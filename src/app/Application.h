#pragma once

#include <chrono>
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
    void requestRestart() override { _restartRequested = true; }

    /// A number scripts know the player's first preferred language by; English for the ones it doesn't know.
    int getCurrentLanguage() const;
    /// Two letters, such as "de".
    std::string getCurrentLanguageCode() const;
    int getTargetPlatform() const { return 2; }
    std::string getVersion() const;
    bool openURL(const std::string& address) const;

    /// Its files come before all others.
    void setResourceRootPath(const std::string& path);
    const std::string& getResourceRootPath() const { return _resourceRootPath; }
    void setStartupScriptFilename(std::string name);
    const std::string& getStartupScriptFilename() const { return _startupScriptFilename; }

protected:
    virtual void initGLContextAttrs() {}

private:
    /// Doesn't jump when the player sets the time of day.
    using Clock = std::chrono::steady_clock;

    void sleepUntilNextFrame();

    std::chrono::milliseconds _frameInterval{33};
    /// When the last turn of the loop ended.
    Clock::time_point _lastTurn;
    bool _restartRequested = false;
    std::string _resourceRootPath;
    std::string _startupScriptFilename;
};

}  // namespace engine

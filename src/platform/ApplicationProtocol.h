#pragma once

namespace engine {

/// What the engine calls on the game's application object. There is one while the program runs; null in most tests.
class ApplicationProtocol {
public:
    ApplicationProtocol() { current = this; }
    virtual ~ApplicationProtocol() { current = nullptr; }
    ApplicationProtocol(const ApplicationProtocol&) = delete;
    ApplicationProtocol& operator=(const ApplicationProtocol&) = delete;

    static ApplicationProtocol* getInstance() { return current; }

    /// Opens the window and starts the scripts; false ends the program.
    virtual bool applicationDidFinishLaunching() = 0;
    virtual void applicationDidEnterBackground() = 0;
    virtual void applicationWillEnterForeground() = 0;
    virtual void applicationDidReceiveMemoryWarning() = 0;
    virtual void applicationWillTerminate() = 0;
    /// Once a frame, with the frame's time in seconds.
    virtual void applicationUpdate(float frameTime) = 0;
    /// Starts the scripts over.
    virtual void applicationRestart() = 0;
    /// When the Director lets go of everything.
    virtual void applicationCleanup() {}
    virtual bool applicationBackgroundFetch() = 0;

    /// The least time a frame takes, in seconds.
    virtual void setAnimationInterval(float seconds) = 0;
    /// Restarts the scripts before the next frame.
    virtual void requestRestart() = 0;

private:
    static inline ApplicationProtocol* current = nullptr;
};

}  // namespace engine

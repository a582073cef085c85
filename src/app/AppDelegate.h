#pragma once

#include <map>
#include <string>

#include "app/Application.h"

namespace engine {

/// The game's application object: where its files lie, its window, and the scripts' share of every frame.
class AppDelegate : public Application {
public:
    int run();

private:
    /// Finds the game's resources and scripts, and reads how it wants to be shown.
    void initPaths();
    void readSettings(const std::map<std::string, std::string>& settings);
    void initGLContextAttrs() override;
    bool applicationDidFinishLaunching() override;
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;
    void applicationDidReceiveMemoryWarning() override;
    void applicationWillTerminate() override;
    void applicationUpdate(float frameTime) override;
    void applicationRestart() override;
    bool applicationBackgroundFetch() override;

    /// The sum of the frame times the scripts have been given, in seconds. A float would run fast or slow after some
    /// hours, and stand still after some days.
    double _scriptClock = 0;
    uint8_t _framesPerSecond = 60;
    uint16_t _windowWidth = 960;
    uint16_t _windowHeight = 640;
};

}  // namespace engine

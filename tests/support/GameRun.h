#pragma once

#include <string>
#include <utility>
#include <vector>

#include "support/Picture.h"

/// Runs the real client on a game of a few lines, on a display and in a home folder of its own.
///
///     GameRun game(R"(
///         def Start():
///             print 'hello'
///         def Loop(time):
///             return time > 0.5
///     )");
///     game.run();
///     EXPECT_EQ(game.status(), 0);
///     EXPECT_THAT(game.log(), HasSubstr("hello"));
///
/// A test that plays starts the game, acts, and finishes it:
///
///     game.start();
///     game.waitFor("ready");            // until the game has printed it
///     game.click(100, 50);              // window points from the top left corner
///     game.type("abc");
///     game.key("F5");
///     EXPECT_EQ(game.screen().at(10, 10), 0xFF0000);
///     game.finish();
///
/// A test that fails shows the game's log.
class GameRun {
public:
    /// The text of "main.py", with as much indentation as you like.
    explicit GameRun(const std::string& mainScript);
    ~GameRun();
    GameRun(const GameRun&) = delete;
    GameRun& operator=(const GameRun&) = delete;

    // Before the start. The defaults: a window of 320 x 240, 60 frames a second, 60 seconds to live.

    /// A key of the section "Default" of "PlatformConfig.ini"; an empty value leaves the key out.
    GameRun& setting(const std::string& key, const std::string& value);
    /// Another module of the game.
    GameRun& script(const std::string& name, const std::string& text);
    /// Any other file, named from the bundle's resource folder; folders on the way are made.
    GameRun& resource(const std::string& name, const std::string& content);
    GameRun& environment(const std::string& name, const std::string& value);
    GameRun& timeOut(int seconds);
    /// Plays the project's sample in place of the given script.
    GameRun& useSample();

    /// From start to end.
    GameRun& run();
    void start();
    /// Waits for the game to end by itself; one that takes too long is ended and fails the test.
    void finish();
    /// Ends a game that would run for ever.
    void stop();

    /// Another program on the game's display, such as a window manager, until the test ends. False when the machine
    /// lacks it: then the test is to say so and skip.
    bool startBeside(const std::vector<std::string>& arguments);
    /// One that ends by itself; false when it fails.
    bool runBeside(const std::vector<std::string>& arguments);
    /// Ends those that were started.
    void stopBeside();
    void markDeadWindowManager();
    bool isSelectionOwned(const std::string& selection) const;

    // While it runs.

    /// False, and a failed test, when the game ends or 30 seconds pass without the text showing up in its log.
    bool waitFor(const std::string& text, int times = 1);
    /// Button 1 is the left one, 2 the middle one, 3 the right one; 4 and 5 turn the wheel.
    void click(int x, int y, int button = 1);
    void moveMouse(int x, int y);
    void pressMouse(int button = 1);
    void releaseMouse(int button = 1);
    void type(const std::string& text);
    /// By its X name, such as "Return", "F5" or "ctrl+a".
    void key(const std::string& name);
    void holdKey(const std::string& name, int milliseconds);
    void pressCloseButton();
    void resizeWindow(int width, int height);
    /// What the player sees.
    Picture screen();

    // Afterwards, or meanwhile.

    /// The exit status, or minus the number of the signal that ended the game.
    int status() const { return _status; }
    /// All the game has printed so far.
    std::string log() const;
    /// A picture the game has saved, named from the folder it runs in.
    Picture picture(const std::string& name) const;
    /// The game's folders, with a "/" at the end: what it runs in, its "Contents/Resources", its home.
    std::string folder() const { return _folder + "run/"; }
    std::string resources() const { return _folder + "Game.app/Contents/Resources/"; }
    std::string home() const { return _folder + "home/"; }
    int processId() const { return _process; }

private:
    void startDisplay();
    int spawnBeside(const std::vector<std::string>& arguments);
    void play(std::vector<std::string> arguments);
    bool hasEnded();

    std::string _folder;
    std::vector<std::pair<std::string, std::string>> _settings;
    std::vector<std::pair<std::string, std::string>> _environment;
    int _timeOut = 60;
    int _status = -1;
    int _process = 0;
    int _displayProcess = 0;
    std::vector<int> _besides;
    std::string _display;
};

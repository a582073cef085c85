#pragma once

#include <cstdio>
#include <functional>
#include <string>
#include <vector>

#include "support/Recording.h"

class GameRun;

/// A sound server that a game has for itself: PulseAudio with a socket of its own. The test hears what arrives there,
/// and can end the server and start another.
///
///     GameRun game(...);
///     SoundServer server(game);
///     game.environment("ALSOFT_DRIVERS", "pulse").start();
///     EXPECT_TRUE(server.comesTo([](const Recording& heard) { return heard.level(440) > 0.2; }));
///     server.stop();
class SoundServer {
public:
    static const std::vector<std::string> speakers;

    /// Starts it, before the game starts. The modules are those of PulseAudio.
    explicit SoundServer(GameRun& game, std::vector<std::string> modules = speakers);
    ~SoundServer() { stop(); }
    SoundServer(const SoundServer&) = delete;
    SoundServer& operator=(const SoundServer&) = delete;

    void start();
    void stop();
    /// Until then nobody gets an answer.
    void hang();
    void goOn();

    /// Listens to one tenth of a second after another, until one is as wanted; false when none is in 20 seconds.
    bool comesTo(const std::function<bool(const Recording&)>& isWanted) const;
    /// What "pactl" prints.
    std::string ask(const std::string& question) const;

private:
    void signal(int number) const;

    const std::string _folder;
    const std::vector<std::string> _modules;
    FILE* _process = nullptr;  // It ends when this pipe closes, so also when the test crashes.
};

#pragma once

#include <cstdio>
#include <string>

class GameRun;

/// Gives a game a real microphone: a sound server of its own, in which a tone sounds all the time. The game needs
/// "pulse" among its drivers: `WrittenMix mix(game, "wave,pulse")`.
class Microphone {
public:
    /// Before the game starts.
    explicit Microphone(GameRun& game, int hertz = 440);
    ~Microphone();
    Microphone(const Microphone&) = delete;
    Microphone& operator=(const Microphone&) = delete;

private:
    FILE* _server;  // It ends when this pipe closes, so also when the test crashes.
};

#pragma once

#include "support/SoundServer.h"

/// Gives a game a real microphone: a sound server of its own, in which a tone sounds all the time. The game needs
/// "pulse" among its drivers: `WrittenMix mix(game, "wave,pulse")`.
class Microphone : public SoundServer {
public:
    /// Before the game starts.
    explicit Microphone(GameRun& game, int hertz = 440);
};

#pragma once

#include <functional>
#include <string>

#include "support/Recording.h"

class GameRun;

/// Listens to what is played: OpenAL writes its mix to a file, in real time, in place of a device.
///
///     GameRun game(...);
///     WrittenMix mix(game);
///     game.start();
///     EXPECT_TRUE(mix.comesTo([](const Recording& heard) { return heard.level(440) > 0.2; }));
///     EXPECT_LT(mix.listen().right(880), 0.01);
///
/// Time is that of the mix, so a busy machine changes nothing that is heard.
class WrittenMix {
public:
    /// Before the game starts. "wave,pulse" gives it a microphone too.
    explicit WrittenMix(GameRun& game, const std::string& drivers = "wave");
    /// For tests without a client. It must be asked for before the process first uses sound.
    static WrittenMix& ofThisProcess();

    /// What is played next, beginning when all that was done before this call can be heard.
    Recording listen(double seconds = 0.1) const;
    /// Listens to one tenth of a second after another, until one is as wanted; false when none is in 20 seconds.
    bool comesTo(const std::function<bool(const Recording&)>& isWanted) const;
    /// All that was played so far.
    Recording whole() const;

private:
    explicit WrittenMix(const std::string& folder);

    size_t framesWritten() const;
    /// Waits for them; fails the test when they don't come.
    Recording read(size_t firstFrame, size_t frames) const;

    std::string _settingsFile;
    std::string _mixFile;
};

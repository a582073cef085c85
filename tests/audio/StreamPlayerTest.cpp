#include "audio/StreamPlayer.h"

#include <numbers>

#include "AudioTest.h"

using namespace engine;

namespace {

class StreamPlayerTest : public AudioTest {
protected:
    static std::unique_ptr<StreamPlayer> open(const std::string& file) {
        Data bytes;
        bytes.copy(file.data(), std::ssize(file));
        return StreamPlayer::open(AudioDevice::User::VOICE, std::move(bytes));
    }
};

/// In a pure tone each sample follows from its two neighbours; a gap or a jump shows as the largest miss.
double largestJump(const Recording& heard, double hertz) {
    const double factor = 2 * std::cos(2 * std::numbers::pi * hertz / Recording::rate);
    const std::vector<float>& s = heard.samples;
    double largest = 0;
    for (size_t i = 4; i < s.size(); ++i) largest = std::max(largest, std::abs(s[i] + s[i - 4] - factor * s[i - 2]));
    return largest;
}

}  // namespace

TEST_F(StreamPlayerTest, ALoopHasNoSeamAndNeedsNoFrames) {
    for (const int format : {Tone::WAV, Tone::FLAC, Tone::OGG}) {
        const auto player = open(Tone{.hertz = 400, .seconds = 0.2, .format = format}.file());
        player->setLooping(true);
        player->play();
        ASSERT_TRUE(comesToHear(400));
        const Recording heard = mix.listen(format == Tone::WAV ? 2.5 : 0.5);  // Once beyond all that is queued.
        EXPECT_NEAR(share(heard, 400), 1, 0.05) << format;
        if (format != Tone::OGG) {
            EXPECT_LT(largestJump(heard, 400), 0.001) << format;
        }
        EXPECT_LT(player->position(), 0.2);
    }
}

TEST_F(StreamPlayerTest, SeeksPausesAndStops) {
    const auto player = open(Tone{.seconds = 120, .rate = 8000, .laterHertz = 880}.file());
    EXPECT_EQ(player->duration(), 120);
    player->seek(60);
    player->resume();
    EXPECT_FALSE(player->isPlaying()) << "it wasn't paused";
    player->play();
    ASSERT_TRUE(comesToHear(880));
    player->setVolume(0.5f);
    EXPECT_NEAR(share(880), 0.5, 0.05);

    player->pause();
    const double place = player->position();
    EXPECT_GT(place, 60);
    EXPECT_TRUE(mix.listen().isSilent());
    EXPECT_EQ(player->position(), place);
    player->setVolume(1);
    player->resume();
    EXPECT_TRUE(comesToHear(880));

    player->stop();
    EXPECT_TRUE(mix.listen().isSilent());
    player->play();
    EXPECT_TRUE(comesToHear(440));
}

TEST_F(StreamPlayerTest, TellsOfItsEndOnceAndOnlyInTheMainThreadsTurn) {
    auto player = open(Tone{.seconds = 0.05}.file());
    int ends = 0;
    player->setFinishCallback([&ends] { ++ends; });
    const auto playToEndUnnoticed = [&player] {
        player->play();
        while (player->isPlaying()) std::this_thread::sleep_for(std::chrono::milliseconds(2));
    };
    playToEndUnnoticed();
    EXPECT_EQ(ends, 0);
    playToEndUnnoticed();
    Scheduler::getMain()->performHandedOverFunctions();
    EXPECT_EQ(ends, 1) << "the first end was overtaken by the second start";

    playToEndUnnoticed();
    player.reset();
    Scheduler::getMain()->performHandedOverFunctions();
    EXPECT_EQ(ends, 1);
}

TEST_F(StreamPlayerTest, ALoopEndsWhenItIsNoneAnyMoreOrHoldsNothing) {
    const auto player = open(Tone{.seconds = 0.1}.file()), empty = open(Tone{.seconds = 0}.file());
    for (StreamPlayer* each : {player.get(), empty.get()}) {
        each->setLooping(true);
        each->play();
    }
    ASSERT_TRUE(comesToHear(440));
    player->setLooping(false);
    EXPECT_TRUE(runUntil([&] { return !player->isPlaying() && !empty->isPlaying(); }));
    EXPECT_FALSE(open("no sound"));
}

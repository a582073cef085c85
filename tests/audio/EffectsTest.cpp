#include <set>

#include "AudioTest.h"
#include "audio/CDPropertyModifier.h"
#include "audio/NotificationCenter.h"
#include "audio/SimpleAudioEngine.h"

using namespace engine;

namespace {

class EffectsTest : public AudioTest {
protected:
    void SetUp() override {
        AudioTest::SetUp();
        resource("low.wav", Tone{}.file());
        resource("high.wav", Tone{.hertz = 1000}.file());
    }
    void TearDown() override {
        SimpleAudioEngine::end();
        AudioTest::TearDown();
    }
    static CDSoundEngine& engine() { return CDAudioManager::sharedManager().soundEngine(); }
    static ALuint loop(int soundId, int group) { return engine().playSound(soundId, group, 1, 0, 1, true); }

    SimpleAudioEngine& audio = *SimpleAudioEngine::getInstance();
};

}  // namespace

TEST_F(EffectsTest, AnEffectIsBentPausedAndStopped) {
    const unsigned id = audio.playEffect("low.wav", true, 2, 0, 0.5f);
    EXPECT_NEAR(share(880), 0.5, 0.02);
    audio.setSingleEffectVolume(id, 1);
    audio.setEffectsVolume(0.25f);
    EXPECT_NEAR(share(880), 0.25, 0.02);
    audio.pauseEffect(id);
    EXPECT_TRUE(mix.listen().isSilent());
    audio.resumeAllEffects();
    EXPECT_NEAR(share(880), 0.25, 0.02);
    audio.stopEffect(id);
    audio.resumeEffect(id);
    EXPECT_TRUE(mix.listen().isSilent());
}

TEST_F(EffectsTest, SourcesAreTakenInTurnAlsoPausedOnesButNotReservedOnes) {
    const auto reserved = audio.soundSourceForFile("low.wav");
    std::set<unsigned> ids;
    const unsigned first = audio.playEffect("low.wav", true);
    for (int i = 0; i < 30; ++i) ids.insert(audio.playEffect("low.wav", true));
    EXPECT_EQ(ids.size(), 30u);
    audio.pauseAllEffects();
    EXPECT_EQ(audio.playEffect("high.wav", true), first);
    EXPECT_NEAR(share(1000), 1, 0.02);
}

TEST_F(EffectsTest, WhatPlaysIsSparedByTheSweepButNotByUnloading) {
    audio.preloadEffect("high.wav");
    audio.playEffect("low.wav", true);
    std::filesystem::remove_all(folder);
    EXPECT_NE(audio.playEffect("low.wav"), CD_PLAY_REFUSED) << "it is loaded once";
    audio.removeUnusedEffects();
    EXPECT_EQ(audio.playEffect("high.wav"), CD_PLAY_REFUSED);
    EXPECT_FALSE(mix.listen().isSilent());
    audio.unloadEffect("low.wav");
    EXPECT_TRUE(mix.listen().isSilent());

    resource("high.wav", Tone{.hertz = 1000}.file());
    audio.playEffect("high.wav", true);
    EXPECT_NEAR(share(1000), 1, 0.02) << "a load that failed is tried again";
}

TEST_F(EffectsTest, MuteKeepsTheVolumeAndEndForgetsIt) {
    audio.playEffect("low.wav", true);
    audio.setMute(true);
    audio.setEffectsVolume(0.3f);
    EXPECT_TRUE(mix.listen().isSilent());
    audio.setMute(false);
    EXPECT_NEAR(share(440), 0.3, 0.02);
    audio.setEnabled(false);
    EXPECT_EQ(audio.playEffect("low.wav"), CD_PLAY_REFUSED);
    EXPECT_TRUE(mix.listen().isSilent());

    const auto orphan = audio.soundSourceForFile("high.wav");
    SimpleAudioEngine::end();
    audio.playEffect("low.wav", true);
    EXPECT_FALSE(orphan->stop());
    EXPECT_NEAR(share(440), 1, 0.02);
}

TEST_F(EffectsTest, Groups) {
    ASSERT_TRUE(engine().loadBuffer(80, "low.wav"));
    EXPECT_EQ(engine().bufferDurationInSeconds(80), 1);
    EXPECT_EQ(engine().bufferDurationInSeconds(79), -1);
    EXPECT_FALSE(engine().defineSourceGroups(std::array{30, 3}));
    ASSERT_TRUE(engine().defineSourceGroups(std::array{1, 31, 0}));
    EXPECT_EQ(loop(80, 2), CD_PLAY_NO_SOURCE);
    EXPECT_EQ(loop(80, 3), CD_PLAY_NO_SOURCE);

    engine().setSourceGroupNonInterruptible(0, true);
    const ALuint source = loop(80, 0);
    EXPECT_EQ(loop(80, 0), CD_PLAY_NO_SOURCE);
    engine().setSourceGroupEnabled(0, false);
    EXPECT_EQ(loop(80, 0), CD_PLAY_REFUSED);
    engine().setSourceGroupEnabled(0, true);
    EXPECT_EQ(loop(80, 0), source);
}

TEST_F(EffectsTest, BackgroundLoadsArriveInTheMainThreadsTurn) {
    CDAudioManager::initAsynchronously(CDAudioManager::Mode::EFFECTS_PLUS_MUSIC);
    EXPECT_EQ(CDAudioManager::sharedManagerState(), CDAudioManager::State::INITIALISING);
    ASSERT_TRUE(runUntil([] { return CDAudioManager::sharedManagerState() == CDAudioManager::State::INITIALISED; }));

    bool complete = false;
    NotificationCenter::getInstance().addObserver(this, kCDN_AsynchLoadComplete, [&complete] { complete = true; });
    engine().loadBuffersAsynchronously({{0, "missing.wav"}, {200, "high.wav"}});
    EXPECT_EQ(loop(200, 0), CD_PLAY_REFUSED);
    EXPECT_TRUE(runUntil([&complete] { return complete; }));
    NotificationCenter::getInstance().removeObserver(this);
    EXPECT_EQ(engine().asynchLoadProgress(), 1);
    EXPECT_EQ(engine().bufferSizeInBytes(200), 88200);
}

TEST_F(EffectsTest, TheFirstEffectAfterAnInterruptionBringsTheContextBack) {
    audio.preloadEffect("low.wav");
    CDAudioManager::sharedManager().audioSessionInterrupted();
    EXPECT_EQ(audio.playEffect("low.wav"), CD_PLAY_NO_SOURCE);
    audio.playEffect("low.wav", true);
    EXPECT_NEAR(share(440), 1, 0.02);
}

TEST_F(EffectsTest, AFaderFollowsItsCurveAndStopsItsSound) {
    using Type = CDFloatInterpolator::Type;
    EXPECT_FLOAT_EQ((CDFloatInterpolator{Type::S_CURVE, 0, 1}.interpolate(0.25f)), 0.15625f);
    EXPECT_FLOAT_EQ((CDFloatInterpolator{Type::EXPONENTIAL, 0, 1}.interpolate(0.5f)), 0.03025f);
    EXPECT_FLOAT_EQ((CDFloatInterpolator{Type::EXPONENTIAL, 1, 0}.interpolate(0.5f)), 0.03125f);

    const CDSoundSourceFader fader{audio.soundSourceForFile("low.wav"), {Type::LINEAR, 1, 0.2f}, true};
    fader.target->setLooping(true);
    fader.target->play();
    fader.modify(0.5f);
    EXPECT_NEAR(share(440), 0.6, 0.02);
    fader.modify(1.5f);
    EXPECT_EQ(fader.target->gain(), 0.2f);
    EXPECT_FALSE(fader.target->isPlaying());
}

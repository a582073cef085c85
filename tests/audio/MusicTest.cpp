#include "AudioTest.h"
#include "audio/NotificationCenter.h"
#include "audio/SimpleAudioEngine.h"
#include "audio/StreamPlayer.h"

using namespace engine;

namespace {

class MusicTest : public AudioTest {
protected:
    void SetUp() override {
        AudioTest::SetUp();
        resource("song.wav", Tone{.seconds = 120, .rate = 8000, .laterHertz = 880}.file());
        resource("jingle.mp3", Tone{.hertz = 1000, .seconds = 0.5, .format = Tone::MP3}.file());
    }
    void TearDown() override {
        SimpleAudioEngine::end();
        AudioTest::TearDown();
    }
    static CDAudioManager& manager() { return CDAudioManager::sharedManager(); }
    void playSecondHalf();

    SimpleAudioEngine& audio = *SimpleAudioEngine::getInstance();
};

void MusicTest::playSecondHalf() {
    audio.playBackgroundMusic("song.wav");
    manager().backgroundMusic().audioSourcePlayer()->seek(60);
    ASSERT_TRUE(comesToHear(880));
}

}  // namespace

TEST_F(MusicTest, LoadingNeitherStartsNorStops) {
    audio.preloadBackgroundMusic("song.wav");
    audio.preloadBackgroundMusic("song.wav");
    EXPECT_FALSE(audio.isBackgroundMusicPlaying());
    playSecondHalf();
    audio.preloadBackgroundMusic("song.wav");
    audio.preloadBackgroundMusic("jingle.mp3");
    EXPECT_NEAR(share(880), 1, 0.1);

    audio.playBackgroundMusic("jingle.mp3");
    EXPECT_TRUE(comesToHear(1000));
    EXPECT_LT(share(880), 0.05);
    audio.playBackgroundMusic("missing.ogg");
    EXPECT_FALSE(audio.isBackgroundMusicPlaying());
}

TEST_F(MusicTest, PlayingAndRewindingStartFromTheBeginning) {
    playSecondHalf();
    audio.playBackgroundMusic("song.wav");
    EXPECT_TRUE(comesToHear(440));
    playSecondHalf();
    audio.pauseBackgroundMusic();
    EXPECT_FALSE(audio.isBackgroundMusicPlaying());
    audio.resumeBackgroundMusic();
    EXPECT_TRUE(comesToHear(880));

    audio.stopBackgroundMusic();
    audio.resumeBackgroundMusic();
    EXPECT_FALSE(audio.isBackgroundMusicPlaying());
    audio.rewindBackgroundMusic();
    EXPECT_TRUE(comesToHear(440));
}

TEST_F(MusicTest, MusicWithoutLoopEndsAndSaysSo) {
    bool ended = false;
    manager().setBackgroundMusicCompletionListener([&ended] { ended = true; });
    audio.playBackgroundMusic("jingle.mp3", true);
    audio.playBackgroundMusic("jingle.mp3", false);
    EXPECT_TRUE(runUntil([&ended] { return ended; }));
    EXPECT_FALSE(audio.isBackgroundMusicPlaying());
}

TEST_F(MusicTest, MutedOrDisabledNothingIsHeard) {
    audio.setBackgroundMusicVolume(0.8f);
    audio.setMute(true);
    audio.playBackgroundMusic("song.wav");
    EXPECT_FALSE(audio.isBackgroundMusicPlaying());
    audio.rewindBackgroundMusic();
    EXPECT_TRUE(mix.listen(0.3).isSilent()) << "the mute holds for a new file";
    audio.setMute(false);
    ASSERT_TRUE(comesToHear(440));
    EXPECT_NEAR(share(440), 0.8, 0.03);

    audio.setEnabled(false);
    audio.playBackgroundMusic("song.wav");
    audio.rewindBackgroundMusic();
    EXPECT_FALSE(audio.isBackgroundMusicPlaying());
    audio.setEnabled(true);
    manager().setMode(CDAudioManager::Mode::EFFECTS_ONLY);
    audio.playBackgroundMusic("song.wav");
    EXPECT_FALSE(audio.isBackgroundMusicPlaying());
}

TEST_F(MusicTest, AfterTheBackgroundItGoesOnWhereItWas) {
    manager().setResignBehavior(CDAudioManager::ResignBehavior::STOP_AND_RESUME, true);
    playSecondHalf();
    NotificationCenter::getInstance().post(applicationWillResignActiveNotification);
    EXPECT_TRUE(mix.listen().isSilent());
    NotificationCenter::getInstance().post(applicationDidBecomeActiveNotification);
    EXPECT_TRUE(comesToHear(880));
}

TEST_F(MusicTest, WhatScriptsSee) {
    run("import C_audio; audio = C_audio.CAudioEngine.GetInstance()\n"
        "def stored(volume): audio.SetBackgroundMusicVolume(volume); return audio.GetBackgroundMusicVolume()");
    EXPECT_EQ(eval("audio is C_audio.CAudioEngine.GetInstance()"), "True");
    EXPECT_EQ(eval("map(stored, [1.5, -0.2, float('nan'), 0.5])"), "[1.0, 0.0, 1.0, 0.5]");
    EXPECT_EQ(eval("audio.PlayEffect('missing.wav', loop=1)"), "267312043");
    EXPECT_EQ(eval("audio.PlayBackgroundMusic('song.wav')"), "TypeError");
    EXPECT_EQ(eval("C_audio.CAudioEngine().PlayEffect()"), "None");
    EXPECT_EQ(eval("audio.Destroy(), audio.GetBackgroundMusicVolume()"), "(None, 1.0)");
}

#include <gmock/gmock.h>

#include <chrono>
#include <random>
#include <thread>

#include "files/PakBuilder.h"
#include "support/GameRun.h"
#include "support/SoundServer.h"
#include "support/Tone.h"
#include "support/WrittenMix.h"
#include "support/files.h"

using testing::HasSubstr;
using testing::Not;

/// Its sounds are all in an archive. It does what the test writes into the file "order".
static constexpr char soundGame[] = R"(
    import os, C_audio, C_sys
    from C_object import CDisplayLinkDirector
    from C_wwise import *

    audio = C_audio.CAudioEngine.GetInstance()
    ID = SoundEngine_GetIDFromString
    def ended(*values): print 'callback came'

    def Start():
        CDisplayLinkDirector.GetInstance().StartAnimation()
        C_sys.LoadPackageFiles('paklist.ini')
        if os.path.exists('played'):
            print 'second life'
            return
        open('played', 'w')
        audio.PlayBackgroundMusic('music.ogg', 1)
        print 'effect %d music %d' % (audio.PlayEffect('effect.wav', pan=-1, loop=1), audio.IsBackgroundMusicPlaying())
        CWwiseEngine.GetInstance()
        SoundEngine_RegisterGameObj(1, 'car')
        print 'banks %s %d' % (SoundEngine_LoadBank('car') == ID('car'), SoundEngine_LoadBank('junk'))
        print 'posted %d' % SoundEngine_PostEvent(ID('drive'), 1, ended)

    def Loop(time):
        if not os.path.exists('order'): return
        order = open('order').read()
        if not order.endswith('\n'): return
        os.remove('order')
        exec order
        print 'done:', order
        return order == 'pass\n'
)";

static void addSounds(GameRun& game) {
    std::string junk(100, 0);
    std::generate(junk.begin(), junk.end(), std::mt19937(1));
    PakBuilder archive;
    archive.add("music.ogg", Tone{.format = Tone::OGG, .channels = 2}.file())
        .add("effect.wav", Tone{.hertz = 1000}.file())
        .add("motor.flac", Tone{.hertz = 2000, .format = Tone::FLAC}.file())
        .add("car.bnk", "soundbank 1\nevent drive\nplay motor.flac loop\nevent honk\nplay motor.flac")
        .add("junk.bnk", junk);
    game.resource("Resources/sounds.pak", archive.bytes()).resource("Resources/paklist.ini", "sounds.pak\n");
}

static void order(GameRun& game, const std::string& line) {
    writeFile(game.folder() + "order", line + "\n");
    game.waitFor("done: " + line);
}

TEST(Sound, MusicEffectsAndBanksPlayTogetherAndARestartEndsOnlyTheFirstTwo) {
    GameRun game(soundGame);
    addSounds(game);
    const WrittenMix mix(game);
    game.environment("ALSOFT_LOGLEVEL", "1").start();
    ASSERT_TRUE(mix.comesTo([](const Recording& heard) { return heard.right(440) > 0.2 && heard.level(2000) > 0.2; }));
    Recording heard = mix.listen();
    EXPECT_NEAR(heard.left(1000), Tone::amplitude, 0.01);
    EXPECT_LT(heard.right(1000), 0.002);

    order(game, "audio.SetEffectsVolume(0)");
    heard = mix.listen();
    EXPECT_LT(heard.left(1000), 0.002);
    EXPECT_NEAR(heard.left(440), Tone::amplitude, 0.02);
    EXPECT_NEAR(heard.level(2000), Tone::amplitude, 0.01);

    order(game,
          "audio.SetEffectsVolume(1); [SoundEngine_LoadBankAsync('junk', ended if i else None) for i in range(9)]; "
          "C_sys.RestartGame(reCopyRes=1)");
    game.waitFor("second life");
    heard = mix.listen();
    EXPECT_LT(heard.left(440) + heard.left(1000), 0.002);
    EXPECT_NEAR(heard.level(2000), Tone::amplitude, 0.01);

    order(game, "SoundEngine_StopAll(1); audio.PlayBackgroundMusic('music.ogg', 1)");
    EXPECT_TRUE(mix.comesTo([](const Recording& now) { return now.left(440) > 0.2 && now.level(2000) < 0.002; }));
    order(game, "pass");
    game.finish();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("banks True 4294967295"));
    EXPECT_THAT(game.log(), HasSubstr("junk.bnk, line 1: a bank is a text"));
    EXPECT_THAT(game.log(), Not(HasSubstr("callback came")));
    EXPECT_THAT(game.log(), Not(HasSubstr("AL lib")));
}

TEST(Sound, OnAMachineWithoutSoundTheGameGoesOn) {
    GameRun game(soundGame);
    addSounds(game);
    game.environment("ALSOFT_DRIVERS", "alsa").environment("ALSA_CONFIG_PATH", "/dev/null").start();
    game.waitFor("posted 0");
    const size_t toldAtOnce = game.log().size();
    std::this_thread::sleep_for(std::chrono::milliseconds(700));
    order(game, "pass");
    game.finish();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log().substr(toldAtOnce), Not(HasSubstr("ALSA"))) << "it looks for a device without a word";
    for (const char* line : {"no sound output can be opened", "effect 267312043 music 0", "banks True", "posted 0"}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }
}

TEST(Sound, AfterTheSoundServerHasGoneAllComesBackOnTheNext) {
    GameRun game(soundGame);
    addSounds(game);
    SoundServer server(game);
    game.environment("ALSOFT_DRIVERS", "pulse").start();
    const auto comesToHear = [&server](std::vector<double> tones) {
        return server.comesTo([&tones](const Recording& heard) {
            return std::ranges::all_of(tones, [&](double hertz) { return heard.left(hertz) > 0.05; });
        });
    };
    ASSERT_TRUE(comesToHear({440, 1000, 2000}));

    server.stop();
    game.waitFor("the sound output is lost");
    order(game, "print SoundEngine_PostEvent(ID('honk'), 1, ended), audio.PlayEffect('motor.flac', pitch=1.5, loop=1)");
    game.waitFor("callback came");
    server.start();
    game.waitFor("a sound output is there again");
    EXPECT_TRUE(comesToHear({440, 1000, 2000, 3000}));
    order(game, "audio.StopEffect(1); audio.PauseBackgroundMusic(); SoundEngine_StopAll(1)");
    EXPECT_TRUE(server.comesTo([](const Recording& heard) {
        return heard.left(3000) > 0.05 && heard.left(440) + heard.left(1000) + heard.left(2000) < 0.01;
    })) << "the scripts' ids are still good";

    EXPECT_THAT(server.ask("list sink-inputs"), HasSubstr("Sink Input #"));
    order(game, "audio.Destroy(); CWwiseEngine.GetInstance().Destroy()");
    for (int turn = 0; turn < 100 && server.ask("list sink-inputs") != ""; ++turn) usleep(50'000);
    EXPECT_EQ(server.ask("list sink-inputs"), "") << "the device closes with its last user";
    order(game, "audio.PlayEffect('effect.wav', loop=1)");
    EXPECT_TRUE(comesToHear({1000}));
    order(game, "pass");
    game.finish();
    EXPECT_EQ(game.status(), 0);
}

TEST(Sound, MovesToAnotherOutputWhenTheHeadsetIsUnplugged) {
    GameRun game(soundGame);
    addSounds(game);
    SoundServer server(game);
    const std::string headset = server.ask("load-module module-null-sink sink_name=headset");
    server.ask("set-default-sink headset");
    game.environment("ALSOFT_DRIVERS", "pulse").start();
    game.waitFor("posted 1");
    server.ask("unload-module " + headset);
    EXPECT_TRUE(server.comesTo([](const Recording& heard) { return heard.left(1000) > 0.05; }));
    EXPECT_THAT(game.log(), Not(HasSubstr("the sound output is lost")));
    game.stop();
}

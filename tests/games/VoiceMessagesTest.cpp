#include <gmock/gmock.h>

#include "support/GameRun.h"
#include "support/Microphone.h"
#include "support/Tone.h"
#include "support/WrittenMix.h"
#include "support/files.h"

using testing::HasSubstr;

/// Runs the generator `story` of the module "story", a step in each frame.
static constexpr char storyGame[] = R"(
    import story
    from C_object import CDisplayLinkDirector
    steps = story.story()
    def Start(): CDisplayLinkDirector.GetInstance().StartAnimation()
    def Loop(time):
        try: next(steps)
        except StopIteration: return True
        except Exception:
            import traceback; traceback.print_exc()
            return True
)";

static void finish(GameRun& game) {
    game.finish();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("the end"));
}

TEST(VoiceMessages, AreRecordedAndPlayedBackAndARestartEndsBoth) {
    GameRun game(storyGame);
    game.script("story", R"(
        import os, C_sys, C_speech
        def story():
            speech = C_speech.CSpeechEngine.GetInstance()
            if os.path.exists('restarted'):
                assert speech.GetSpeechStatus() == 0 and not os.path.exists('hello.wav')
                assert speech.StartRecord('unfinished')
                print 'the end'
                return
            open('other', 'w').write('#!AMR\n' + '<' * 32)
            saved = []
            speech.SetRecordCallBack(lambda *values: saved.append(values))
            assert speech.StartRecord('empty') and speech.EndRecord()
            assert speech.StartRecord('hello') and speech.GetRecordingFile() == 'hello'
            while speech.GetRecordTime() < 1500 or speech.GetRecordVolume() < 50: yield
            assert speech.GetSpeechStatus() == 1 and not speech.StartPlay('other')
            assert speech.EndRecord() and speech.GetSpeechStatus() == 3
            while len(saved) < 2: yield
            assert saved == [('empty', 0), ('hello', 1)], saved
            assert speech.GetFileLength('hello') == speech.GetRecordTime() + 0.375

            # Neither a tap on the button nor a recording that is dropped touches the older one.
            hello = open('hello').read()
            assert speech.StartRecord('hello') and speech.EndRecord()
            assert speech.StartRecord('hello')
            while speech.GetRecordTime() < 300: yield
            assert speech.EndRecordNotSave()
            assert open('hello').read() == hello
            # The next recording saves the one that runs.
            for name in 'replaced', 'no/folder':
                assert speech.StartRecord(name)
                while speech.GetRecordTime() < 300: yield
            assert speech.EndRecord() and speech.GetFileLength('replaced') >= 300
            while len(saved) < 5: yield
            assert saved[2:] == [('hello', 0), ('replaced', 1), ('no/folder', 0)], saved

            assert speech.StartPlay('hello') and speech.PausePlay() and speech.GetSpeechStatus() == 5
            assert speech.StartPlay('hello') and speech.GetSpeechStatus() == 4
            while speech.GetSpeechStatus() == 4: yield
            assert not speech.PausePlay() and not speech.ContinuePlay() and speech.GetSpeechStatus() == 6
            assert not os.path.exists('hello.wav')

            speech.StartPlay('hello')
            speech.Destroy()
            open('restarted', 'w')
            C_sys.RestartGame()
            while True: yield
    )");
    const Microphone microphone(game, 500);
    const WrittenMix mix(game, "wave,pulse");
    game.start();
    EXPECT_TRUE(mix.comesTo([](const Recording& heard) { return heard.level(500) > 0.1; }));
    finish(game);
}

TEST(VoiceMessages, AHangingSoundServerHoldsNoFrame) {
    GameRun game(storyGame);
    game.script("story", R"(
        import time, C_speech
        def story():
            speech = C_speech.CSpeechEngine.GetInstance()
            assert speech.StartRecord('first')
            print 'recording'
            for i in range(60): yield
            for step in speech.EndRecord, lambda: speech.StartRecord('second'), speech.Destroy:
                start = time.time()
                step()
                assert time.time() - start < 5, step
            print 'the end'
    )");
    Microphone microphone(game);
    game.environment("ALSOFT_DRIVERS", "pulse").start();
    game.waitFor("recording");
    microphone.hang();
    finish(game);
    EXPECT_THAT(game.log(), HasSubstr("the sound server doesn't answer"));
}

TEST(VoiceMessages, WithoutAMicrophoneTheRestWorks) {
    GameRun game(storyGame);
    game.script("story", R"(
        import os, C_speech
        def story():
            speech = C_speech.CSpeechEngine.GetInstance()
            assert speech is C_speech.CSpeechEngine.GetInstance()
            assert (speech.StartRecord('x'), speech.GetErrorCode(), speech.GetSpeechStatus()) == (0, -98, 0)
            assert (speech.StartRecord(), speech.ChangePcm2Amr('x'), speech.GetFileLength(1)) == (0, -100, 0)
            assert C_speech.CSpeechEngine().EndPlay() is None
            assert (speech.StartPlay('tones.raw'), speech.GetErrorCode(), speech.GetSpeechStatus()) == (0, -10011, 0)

            speech.SetAudioVersion(1)
            assert speech.ChangePcm2Amr('tones.raw', 'tones') == speech.ChangeMqza2Wav('tones', 'out.wav') == 0
            assert os.path.getsize('tones') == 3215 + ord(open('tones').read()[8])
            assert os.path.getsize('out.wav') == 32048

            speech.SetPlayVolume(0.5)
            for ratio in 0.7, 1.5:
                assert speech.StartPlay('tones', ratio=ratio)
                while speech.GetSpeechStatus() == 4: yield
            print 'the end'
    )");
    const std::string tones = Tone{.hertz = 300, .seconds = 2, .rate = 8000, .laterHertz = 700}.file();
    writeFile(game.folder() + "tones.raw", tones.substr(tones.size() - 32000));
    const WrittenMix mix(game);
    game.start();
    EXPECT_TRUE(mix.comesTo([](const Recording& heard) { return heard.level(700) > Tone::amplitude / 4; }));
    finish(game);
    EXPECT_LT(mix.whole().level(300), 0.002);
    EXPECT_LT(mix.whole().peak(), 0.8 * Tone::amplitude * Recording::middle);
    EXPECT_THAT(game.log(), HasSubstr("SimpleSpeechEngine endPlay failed!"));
}

TEST(VoiceMessages, EndAtOnceOnAMachineWithoutSound) {
    GameRun game(storyGame);
    game.script("story", R"(
        import C_speech
        def story():
            speech = C_speech.CSpeechEngine.GetInstance()
            open('silence.raw', 'w').write('\0' * 8000)
            assert speech.ChangePcm2Amr('silence.raw', 'silence') == 0 and speech.StartPlay('silence')
            while speech.GetSpeechStatus() != 6: yield
            print 'the end'
    )");
    game.environment("ALSOFT_DRIVERS", "none").start();
    finish(game);
}

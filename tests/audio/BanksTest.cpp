#include "AudioTest.h"
#include "audio/banks/WwiseEngine.h"

using namespace engine;

namespace {

/// The functions of "C_wwise" without their prefix, a loaded bank, and the objects 1 and 2.
class BanksTest : public AudioTest {
protected:
    void SetUp() override {
        AudioTest::SetUp();
        resource("low.wav", Tone{}.file());
        resource("high.wav", Tone{.hertz = 1000}.file());
        resource("stereo.flac", Tone{.format = Tone::FLAC, .channels = 2}.file());
        resource("click.wav", Tone{.seconds = 0.02}.file());
        resource("song.wav", Tone{.seconds = 120, .rate = 8000, .laterHertz = 880}.file());
        resource("main.bnk", R"(soundbank 1
            parameter load 8
            bus hall 20
            event hum
                play low.wav loop volume load 0 0 10 1 pitch speed 0 1 100 2
            event quiet
                stop hum
            event steps
                play low.wav loop switch floor wood
                play high.wav loop switch floor stone gain 2
            event mood
                play low.wav loop state time day
                play high.wav loop state time night
            event motor
                play stereo.flac loop range 100
            event click
                play click.wav
            event song
                play song.wav
        )");
        resource("more.bnk", "soundbank 1\nevent whistle\nplay high.wav loop\nevent other\nplay low.wav");
        run(R"(if 1:
            import C_wwise, weakref, zlib
            globals().update((name[12:], f) for name, f in vars(C_wwise).items() if name.startswith('SoundEngine_'))
            ID, ALL, UPRIGHT = GetIDFromString, 4294967295, (0, 0, 1, 0, 1, 0)
            engine = C_wwise.CWwiseEngine.GetInstance()
            engine.SetInitBnk('main')
            RegisterGameObj(1, 'car'), RegisterGameObj(2, 'bus')
            told = []
            def note(*values): told.append(values)
        )");
    }
    void TearDown() override {
        WwiseEngine::destroyInstance();
        AudioTest::TearDown();
    }

    /// What is heard after these lines and a frame of that length.
    Recording after(const std::string& lines, float seconds = 0) {
        EXPECT_TRUE(run(lines));
        WwiseEngine::running()->player().update(seconds);
        return mix.listen();
    }
    /// All that callbacks were told, once there are so many.
    std::string told(int count) {
        runUntil([&] {
            WwiseEngine::onFrame();
            return eval("len(told) >= " + std::to_string(count)) == "True";
        });
        return eval("told");
    }
    std::string logOf(const std::string& lines) {
        testing::internal::CaptureStdout();
        run(lines);
        return testing::internal::GetCapturedStdout();
    }
};

constexpr double tolerance = 0.02;

}  // namespace

TEST_F(BanksTest, TheNearestValueOfAParameterActsOnWhatPlays) {
    EXPECT_NEAR(share(after("playing = PostEvent(ID('hum'), 1)"), 440), 0.8, tolerance);
    EXPECT_NEAR(share(after("SetRTPCValue(ID('load'), 6, ALL); SetRTPCValue(ID('load'), 0, 2)"), 440), 0.6, tolerance);
    EXPECT_NEAR(share(after("SetRTPCValue(ID('load'), 4, 1)"), 440), 0.4, tolerance);
    EXPECT_NEAR(share(after("ResetRTPCValue(ID('load'), 1)"), 440), 0.6, tolerance);
    run("SetRTPCValueByPlayingID(ID('load'), 50, playing); SetRTPCValue(ID('load'), 4, 1)");
    EXPECT_NEAR(share(after("SetRTPCValue(ID('speed'), 50, 1)"), 660), 1, tolerance);
    EXPECT_NEAR(share(after("SetGameObjectOutputBusVolume(1, 0.5)"), 660), 0.5, tolerance);
}

TEST_F(BanksTest, ASwitchChoosesAtTheStartAndAStateAllTheTime) {
    Recording heard = after(
        "SetSwitch(ID('floor'), ID('stone'), 1); PostEvent(ID('steps'), 1)\n"
        "SetSwitch(ID('floor'), ID('wood'), 1); PostEvent(ID('steps'), 2)");
    EXPECT_NEAR(share(heard, 1000), 2, tolerance);
    EXPECT_LT(share(heard, 440), tolerance);

    EXPECT_TRUE(after("StopAll(1); PostEvent(ID('mood'), ALL)").isSilent());
    EXPECT_NEAR(share(after("SetState(ID('time'), ID('day'))"), 440), 1, tolerance);
    heard = after("SetState(ID('time'), ID('night'))");
    EXPECT_NEAR(share(heard, 1000), 1, tolerance);
    EXPECT_LT(share(heard, 440), tolerance);
}

TEST_F(BanksTest, APlacedSoundFadesWithDistanceAndPans) {
    const struct {
        const char* lines;
        double left, right;
    } steps[] = {
        {"PostEvent(ID('motor'), 1)", Recording::middle, Recording::middle},
        {"SetPosition(1, 25, 0, 0, *UPRIGHT)", 0, 0.75},
        {"SetListenerPosition(0, 0, 0, 0, 0, 0, -1, 0, 1, 0)", 0.75, 0},
        {"SetPosition(1, 100, 0, 0, *UPRIGHT)", 0, 0},
        {"SetMultiplePositions(1, [80, 0, 0] + [0] * 6 + [-50, 0, 0] + [0] * 8, type=1)", 0, 0.5},
        {"SetListenerPosition(3, 90, 0, 0, *UPRIGHT)", 0, 0.5},
        {"SetActiveListeners(1, 1 | 8)", 0.9, 0},
        {"SetListenerSpatialization(3, 0, 3, offset=['x', -20])", 0.09 * Recording::middle, 0.09 * Recording::middle},
        {"StopAll(ALL); SetListenerPosition(0, 500, 0, 0, *UPRIGHT); PostEvent(ID('motor'), ALL)", Recording::middle,
         Recording::middle},
    };
    for (const auto& [lines, left, right] : steps) {
        const Recording heard = after(lines);
        EXPECT_NEAR(heard.left(440) / Tone::amplitude, left, tolerance) << lines;
        EXPECT_NEAR(heard.right(440) / Tone::amplitude, right, tolerance) << lines;
    }
}

TEST_F(BanksTest, EveryWayToEndASoundTellsOnce) {
    EXPECT_FALSE(after("PostEvent(ID('hum'), 1, note); PostEvent(ID('quiet'), 2, note)").isSilent());
    EXPECT_EQ(told(1), "[(2, 1)]");
    EXPECT_TRUE(after("PostEvent(ID('quiet'), 1)").isSilent());
    run("PostEvent(ID('click'), 1, note, type=2); PostEvent(ID('click'), ALL, callback=note)");
    EXPECT_EQ(told(3), "[(2, 1), (1, 1), (4294967295, 1)]");

    run("del told[:]; StopPlayingID(PostEvent(ID('motor'), 2, note), 1000)");
    EXPECT_NEAR(share(after("", 0.75f), 440), 0.25, tolerance);
    EXPECT_TRUE(after("", 0.25f).isSilent());
    EXPECT_TRUE(after("PostEvent(ID('motor'), 1, note); UnloadBank(ID('main'))").isSilent());
    EXPECT_EQ(told(2), "[(2, 1), (1, 1)]");
}

TEST_F(BanksTest, TheOldestOfTooManySoundsGoes) {
    run("ids = [PostEvent(ID('motor'), 1 if i else 2, note) for i in range(65)]");
    EXPECT_EQ(eval("ids == range(1, 66)"), "True");
    EXPECT_EQ(told(1), "[(2, 1)]");
}

TEST_F(BanksTest, ACallbackThatCannotComeIsFreed) {
    run(R"(if 1:
        def watched():
            callback = lambda *values: note(*values)
            alive.append(weakref.ref(callback))
            return callback
        alive = []
        CancelEventCallback(PostEvent(ID('hum'), 1, watched()))
        CancelEventCallback(PostEvent(ID('quiet'), 1, watched()))  # Its call is on the way.
        PostEvent(ID('hum'), 1, watched(), type=0)
        PostEvent(ID('unknown'), 1, watched())
        LoadBankAsync('main', watched())
        PostEvent(ID('hum'), 1, watched())
        PostEvent(ID('click'), 2, note)
    )");
    EXPECT_EQ(told(1), "[(2, 1)]");
    EXPECT_EQ(eval("[bool(callback()) for callback in alive]"), "[False, False, False, False, False, True]");
    EXPECT_EQ(eval("engine.Destroy(), alive[5](), engine.SetBasePath('x')"), "(None, None, None)");
}

TEST_F(BanksTest, SeekingAndSuspending) {
    EXPECT_NEAR(share(after("PostEvent(ID('song'), 1); SeekOnEvent(ID('song'), 1, 0.5)"), 880), 1, 0.1);
    EXPECT_NEAR(share(after("SeekOnEvent(ID('song'), 1, 0)"), 440), 1, 0.1);

    EXPECT_TRUE(after("Suspend(0); PostEvent(ID('click'), 1, note)").isSilent());
    after("");
    Scheduler::getMain()->performHandedOverFunctions();
    EXPECT_EQ(eval("told"), "[]");
    EXPECT_TRUE(after("Suspend(1)").isSilent());
    EXPECT_EQ(told(1), "[(1, 1)]") << "it ran on unheard";
    EXPECT_NEAR(share(after("Suspend(0); WakeupFromSuspend()"), 440), 1, 0.1);
}

TEST_F(BanksTest, ABusEchoesUntilItsBankGoesOrAnEmptyTableEndsIt) {
    EXPECT_EQ(eval("SetGameObjectAuxSendValues(1, {ID('hall'): 1}), SetGameObjectAuxSendValues(1, {})"), "(1, 1)");
    after("PostEvent(ID('motor'), 1)");
    EXPECT_TRUE(after("StopAll(1)").isSilent());
    EXPECT_EQ(eval("SetGameObjectAuxSendValues(1, {ID('hall'): 1, 'no key': 1, 7: 'no share'})"), "1");
    after("PostEvent(ID('motor'), 1)");
    EXPECT_FALSE(after("StopAll(1)").isSilent());
    EXPECT_TRUE(after("UnloadBank(ID('main'))").isSilent());
}

TEST_F(BanksTest, FilesAreFoundUnderTheLatestPathAndTheLanguageFirst) {
    resource("old/de/high.wav", Tone{.hertz = 600}.file());
    resource("new/high.wav", Tone{.hertz = 700}.file());
    resource("new/de/high.wav", Tone{.hertz = 800}.file());
    const std::pair<const char*, double> steps[] = {
        {"engine.SetBasePath('old')", 1000},
        {"engine.SetCurrentLanguage('de')", 600},
        {"engine.AddBasePath('new/')", 800},
        {"engine.SetCurrentLanguage('fr')", 700},
    };
    for (const auto& [lines, hertz] : steps) {
        run(lines);
        const Recording heard = after("PrepareBank(1, 'more', 1); LoadBank('More.bnk'); PostEvent(ID('whistle'), 1)");
        EXPECT_NEAR(share(heard, hertz), 1, tolerance) << lines;
    }
}

TEST_F(BanksTest, WithoutItsSoundsABankPlaysOnlyPreparedEvents) {
    EXPECT_EQ(eval("PrepareBank(0, 'more', 0), PostEvent(ID('whistle'), 1)"), "(1, 0)");
    EXPECT_NEAR(share(after("PrepareEvent(0, [ID('whistle')]); PostEvent(ID('whistle'), 1)"), 1000), 1, tolerance);
    EXPECT_EQ(eval("PrepareEvent(0, [ID('other'), 7]), PostEvent(ID('other'), 1)"), "(5, 0)");
    EXPECT_TRUE(after("PrepareEvent(1, [ID('whistle')]); PostEvent(ID('whistle'), 1)").isSilent());
    EXPECT_NEAR(share(after("LoadBank('more'); PostEvent(ID('whistle'), 1)"), 1000), 1, tolerance);
}

TEST_F(BanksTest, BackgroundCallsKeepTheirOrderAndReportFailures) {
    run(R"(if 1:
        events = [ID('whistle')]
        started = [PrepareBankAsync(0, 'more', 0, note), PrepareEventAsync(0, events, note),
                   LoadBankAsync('missing', note), UnloadBankAsync(ID('main'), note), LoadBankAsync('main', note)]
    )");
    EXPECT_EQ(eval("started == [1, 1, ID('missing'), 1, ID('main')], told"), "(True, [])");
    told(5);
    EXPECT_EQ(eval("told == [(ID('more'), 1), (events, 1), (ID('missing'), 3), (ID('main'), 1), (ID('main'), 1)]"),
              "True");
    EXPECT_NEAR(share(after("PostEvent(ID('whistle'), 1)"), 1000), 1, tolerance);
    EXPECT_EQ(eval("UnloadBankAsync(ID('more'), None), UnloadBank(ID('more'))"), "(1, 5)");
}

TEST_F(BanksTest, Results) {
    resource("lacking.bnk", "soundbank 1\nevent fine\nplay low.wav\nplay missing.wav");
    resource("noisy.bnk", "soundbank 1\nevent fine\nplay main.bnk");
    const std::pair<const char*, const char*> cases[] = {
        {"ID('Hum') == zlib.crc32('hum') & ALL", "True"},
        {"LoadBank('MAIN.bnk') == ID('main'), PrepareBank(0, 'main', 1)", "(True, 69)"},
        {"[PrepareBank(0, name, 1) for name in ('missing', 'lacking', 'noisy')]", "[3, 3, 4]"},
        {"LoadBank('lacking'), PostEvent(ID('fine'), 1)", "(4294967295, 0)"},
        {"PostEvent(ID('hum'), 3), UnregisterGameObj(3), SetSwitch(1, 1, 3), SetRTPCValue(1, 1, 3)", "(0, 5, 5, 5)"},
        {"SetListenerPosition(8, 0, 0, 0, *UPRIGHT), SetRTPCValueByPlayingID(1, 1, 9), UnloadBank(7)", "(5, 5, 5)"},
        {"SetGameObjectAuxSendValues(1, {7: 1}), SeekOnEvent(7, 1, 0)", "(5, 5)"},
        {"PrepareEvent(0, []), engine.SetBankPath('x')", "(4294967295, 4294967295)"},
        {"engine.Destroy(), SetState(1, 1), PrepareBank(0, 'main', 1), StopAll(1)", "(None, 2, 2, 1)"},
    };
    for (const auto& [expression, result] : cases) EXPECT_EQ(eval(expression), result) << expression;
}

TEST_F(BanksTest, WrongArgumentsAreLoggedNotRaised) {
    const std::pair<std::string, std::string> cases[] = {
        {"LoadBank()", "CSoundEngine_LoadBank\n"},
        {"PostEvent('hum', 1)", "CSoundEngine_PostEvent\n"},
        {"PrepareEvent(0, ['hum'])", "CSoundEngine_PrepareEvent\n"},
        {"SetMultiplePositions(1, ['x'])", "CSoundEngine_SetMultiplePositions Parse\n"},
        {"SetGameObjectAuxSendValues(1, [])", "CSoundEngine_SetGameObjectAuxSendValues\n"},
        {"engine.SetBasePath(1)", "WwiseEngine_SetBasePath\n"},
    };
    for (const auto& [call, label] : cases) {
        EXPECT_THAT(logOf("result = " + call), testing::HasSubstr(label));
        EXPECT_EQ(eval("result"), "4294967295") << call;
    }
}

TEST_F(BanksTest, DebugModeTellsOfSuccessAndOfMixedUpObjects) {
    EXPECT_EQ(logOf("RegisterGameObj(5, 'a'); RegisterGameObj(5, 'a')"), "");
    const std::string log = logOf(
        "SetDebugMode(1); RegisterGameObj(6, 'b'); RegisterGameObj(6, 'b'); StopAll(5)\n"
        "StopAll(ALL); UnregisterGameObj(6); before = SetDebugMode(0)");
    for (const char* line : {"WWISELOG: RegisterGameObj:1,6,b", "WWISEERROR_RG: goid=6 exist!",
                             "WWISEERROR: StopAll goid=5, not exist!", "WWISELOG: StopAll:18446744073709551615"}) {
        EXPECT_THAT(log, testing::HasSubstr(line));
    }
    EXPECT_EQ(eval("before"), "1");
}

TEST_F(BanksTest, ASetUpThatFailedIsTriedAgainInTheNextFrame) {
    EXPECT_THAT(logOf("engine.Destroy(); pools = SetMaxPoolNum(0); engine = C_wwise.CWwiseEngine.GetInstance()"),
                testing::HasSubstr("WwiseEngine::init error=[AK::MemoryMgr::Init()"));
    EXPECT_EQ(eval("pools, engine.SetBasePath('x'), SetMaxPoolNum(pools)"), "(50, 4294967295, 0)");
    WwiseEngine::onFrame();
    EXPECT_EQ(eval("engine.SetBasePath('x')"), "1");
}

TEST_F(BanksTest, NearestPoint) {
    run("square = [0, 0, 0, 10, 0, 0, 10, 10, 0, 0, 10, 0]");
    const std::pair<const char*, const char*> cases[] = {
        {"square, [3, 4, 5]", "(3.0, 4.0, 0.0)"},
        {"square, [5, 5, -1]", "(5.0, 5.0, 0.0)"},
        {"square, [15, 5, 2]", "(10.0, 5.0, 0.0)"},
        {"square, [-3, 12, 0]", "(0.0, 10.0, 0.0)"},
        {"square[3:], [7, 7]", "(5.0, 5.0, 0.0)"},
        {"[0, 0, 0, 'x', 9, 9, 4, 0, 0], [9, 9, 9]", "(4.0, 0.0, 0.0)"},
        {"[0, 0, 0, 2, 0, 0, 4, 0, 0], [3, 1, 0]", "(3.0, 0.0, 0.0)"},
        {"[1, 2, 3] * 4, [0, 0, 0]", "(1.0, 2.0, 3.0)"},
        {"[1, 2], [0, 0, 0]", "None"},
        {"square, [0, 'x', 0]", "None"},
        {"square", "None"},
    };
    for (const auto& [arguments, point] : cases) {
        EXPECT_EQ(eval("GetNearestPoint(" + std::string(arguments) + ")"), point) << arguments;
    }
}

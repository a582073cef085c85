#include "script/interpreter.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <utility>

#include "files/FileUtils.h"
#include "support/ScriptTest.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

/// A game of script files. Its scripts print what the test wants to know.
class InterpreterTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        folder = fs::temp_directory_path() / ("scripts-" + std::to_string(getpid()));
        fs::create_directories(folder);
        FileUtils::getInstance()->setScriptPath(folder.string());
        write("init", "");
    }
    void TearDown() override {
        StopPython();
        ScriptTest::TearDown();
        fs::remove_all(folder);
    }

    void write(const std::string& module, const std::string& text) {
        std::ofstream(folder / (module + ".py")) << text;
        fs::remove(folder / (module + ".pyc"));  // It counts as fresh until a second has passed.
    }
    /// What the scripts print while they are loaded; the first time they are launched, then restarted.
    std::string load() {
        static bool launched = false;
        testing::internal::CaptureStdout();
        std::exchange(launched, true) ? RestartScripts() : LaunchScripts();
        const std::string output = testing::internal::GetCapturedStdout();
        return output.substr(output.find('\n') + 1);  // Without the address of the datetime interface.
    }
    std::string loop(float time) {
        testing::internal::CaptureStdout();
        CallMainLoop(time);
        return testing::internal::GetCapturedStdout();
    }

    fs::path folder;
};

}  // namespace

TEST_F(InterpreterTest, RestartsCleanlyAgainAndAgain) {
    for (const char* library : {"_strptime", "re", "sre_parse", "sre_compile", "sre_constants", "copy_reg", "locale",
                                "types", "calendar", "functools"}) {
        const std::string file = std::string(library) + ".py";
        fs::copy(PYTHON27_HOME "/lib/python2.7/" + file, folder / file);
    }
    write("helper",
          "import C_object\n"
          "class Hero(object):\n"
          "  def __init__(self): self.me = self\n"
          "hero = Hero()\n"
          "hero.node = C_object.CDisplayLinkDirector.GetInstance()\n");
    write("main",
          "import datetime, gc, math, sys, helper\n"
          "class Silent(object):\n"
          "  def write(self, text): pass\n"
          "def Start():\n"
          "  gc.collect()\n"
          "  print 'start', math.sqrt(4), sys.argv, u'a'.encode('hex')\n"
          "  print datetime.datetime.strptime('2020', '%Y').year, len(gc.get_objects())\n"
          "  sys.stdout = Silent()\n"
          "  print 'nobody hears this'\n"
          "def Loop(time): pass\n");
    load();
    load();
    const std::string second = load();
    EXPECT_THAT(second, testing::StartsWith("start 2.0 [''] 61\n2020 "));
    for (int i = 0; i < 10; ++i) EXPECT_EQ(load(), second);
}

TEST_F(InterpreterTest, LoopGetsTheTimeAndMayFail) {
    write("main", "def Start(): pass\ndef Loop(time): print 1 / int(time), time\n");
    load();
    EXPECT_EQ(loop(1.5), "1 1.5\n");
    EXPECT_THAT(loop(0.5), testing::HasSubstr("main.py', line 2 ,in 'Loop'\n<type 'exceptions.ZeroDivisionError'>"));
    EXPECT_EQ(loop(2), "0 2.0\n");
    ReleaseMainLoop();
    EXPECT_EQ(loop(3), "");
}

TEST_F(InterpreterTest, ScriptsThatDontLoadLeaveTheEngineRunning) {
    write("main", "import nothing\n");
    EXPECT_THAT(load(), testing::HasSubstr("Can't load main\nFile '"));
    EXPECT_EQ(loop(1), "");
    write("main", "print 'no functions'\n");
    EXPECT_THAT(load(), testing::AllOf(testing::HasSubstr("no functions\nCan't get main.Loop"),
                                       testing::HasSubstr("no attribute 'Start'")));
    write("init", "raise KeyError('init')\n");
    EXPECT_THAT(load(), testing::AllOf(testing::HasSubstr("KeyError"), testing::Not(testing::HasSubstr("main"))));
}

TEST_F(InterpreterTest, GameFilesComeBeforeTheInterpretersOwnModules) {
    write("resource", "kind = 'game'\n");
    write("main",
          "import resource, zlib\ndef Start(): print resource.kind, hasattr(zlib, 'crc32')\ndef Loop(t): pass\n");
    EXPECT_EQ(load(), "game True\n");
}

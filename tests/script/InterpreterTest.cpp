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

TEST_F(InterpreterTest, WhatTheGameBringsComesBeforeTheStandardLibrary) {
    write("resource", "kind = 'file'\n");
    write("main",
          "import sys\n"
          "class Hook(object):\n"
          "  kind = 'hook'\n"
          "  def find_module(self, name, path): return self if name == 'token' else None\n"
          "  def load_module(self, name): return self\n"
          "sys.meta_path.append(Hook())\n"
          "import resource, token, zlib, random\n"
          "def Start(): print resource.kind, token.kind, zlib.crc32(''), random.randint(4, 4)\n"
          "def Loop(t): pass\n");
    EXPECT_EQ(load(), "file hook 0 4\n");
}

TEST_F(InterpreterTest, TheInstallationCanBeReadAndRun) {
    write("main",
          "import pkgutil, runpy, subprocess, sys\n"
          "def Start():\n"
          "  print 'def main' in pkgutil.get_data('json', 'tool.py'), runpy.run_module('keyword')['iskeyword']('if'),\n"
          "  print 'main' in runpy.run_module('json.tool'), pkgutil.get_loader('json').is_package('json'),\n"
          "  print subprocess.check_output([sys.executable, '-E', '-c', 'import sys; print sys.prefix']).strip()\n"
          "def Loop(t): pass\n");
    EXPECT_EQ(load(), "True True True True " PYTHON27_HOME "\n");
}

TEST_F(InterpreterTest, TheStandardLibraryWorksInEveryLife) {
    // Parts of these are written in C, and remember the modules they met first.
    write("main",
          "import __builtin__, copy_reg, cPickle, datetime, json, pyexpat\n"
          "import xml.etree.cElementTree as tree\n"
          "tail = __builtin__.tail = getattr(__builtin__, 'tail', '') + 'x'  # Beyond all caches.\n"
          "class Hero(object): pass\n"
          "copy_reg.pickle(Hero, lambda hero: (int, ()))\n"
          "def Start():\n"
          "  print datetime.datetime.strptime('5' + tail, '%d' + tail).day, cPickle.loads(cPickle.dumps(Hero())),\n"
          "  print tree.tostring(tree.XML('<a><b/></a>').find('.//b')), pyexpat.errors.XML_ERROR_SYNTAX,\n"
          "  print (u'\\u4e2d.' + tail).encode('idna')[:7], u'\\u4e2d',\n"
          "  try: json.loads('\"a')\n"
          "  except ValueError: print 'refused'\n"
          "def Loop(t): pass\n");
    for (int life = 0; life < 3; ++life) EXPECT_EQ(load(), "5 0 <b /> syntax error xn--fiq 中 refused\n") << life;
}

TEST_F(InterpreterTest, TemporaryFilesGoAtARestart) {
    write("main",
          "import C_math, glob, sys, tempfile\n"
          "def make(): return tempfile.NamedTemporaryFile(suffix='.tmp', dir=sys.path[0])\n"
          "def Start():\n"
          "  global named, circle\n"
          "  print glob.glob(sys.path[0] + '/*.tmp')\n"
          "  named, wrapper, circle = make(), C_math.CMatrix(), [make()]\n"
          "  wrapper.me, wrapper.file = wrapper, make()\n"
          "  circle.append(circle)\n"
          "def Loop(t): pass\n");
    load();
    EXPECT_EQ(load(), "[]\n");
}

TEST_F(InterpreterTest, WhatScriptsDidToTheInterpreterEndsWithThem) {
    write("main",
          "import __builtin__, sys, ujson\n"
          "sys.modules['fastjson'] = ujson\n"
          "nothing, realImport = None, __import__\n"
          "class Hook(object):\n"
          "  def find_module(self, name, path): return nothing\n"
          "sys.meta_path.append(Hook())\n"
          "__builtin__.__import__ = lambda *arguments: realImport(*arguments)\n"
          "def Start(): print ujson.dumps([1])\n"
          "def Loop(t): pass\n");
    load();
    EXPECT_EQ(load(), "[1]\n");
}

TEST_F(InterpreterTest, TheErrorShowsBehindAnyNumberOfPlaces) {
    write("main", "def Start(): Start()\ndef Loop(t): pass\n");
    EXPECT_THAT(load(), testing::EndsWith("maximum recursion depth exceeded\n\n"));
}

#include "script/scriptErrors.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <iterator>
#include <thread>

#include "base/log.h"
#include "support/ScriptTest.h"
#include "support/files.h"

using namespace engine;
using testing::HasSubstr;
using testing::MatchesRegex;
namespace fs = std::filesystem;

namespace {

constexpr const char* timeLine = "\\[[0-9]+-[0-9]+-[ 0-9]+ [0-9]+:[0-9]+\\.[0-9]+\\]\n";

class ScriptErrorsTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        run("import C_debug");
        set("path", PyString_FromString(path.c_str()));
    }
    void TearDown() override {
        run("C_debug.SetStdErr(''); C_debug.SetErrorCallback(None)");
        fs::remove(path);
        ScriptTest::TearDown();
    }

    /// What the log gets of the error that the lines raise.
    std::string report(const std::string& lines) {
        const PyOwned code(Py_CompileString(lines.c_str(), "game.py", Py_file_input));
        const PyOwned result(PyEval_EvalCode(reinterpret_cast<PyCodeObject*>(code.get()), names.get(), names.get()));
        testing::internal::CaptureStdout();
        EXPECT_TRUE(ReportPyError());
        EXPECT_FALSE(ReportPyError());
        return testing::internal::GetCapturedStdout();
    }
    std::string errorFile() { return readFile(path); }

    const std::string path = fs::temp_directory_path() / ("errors-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(ScriptErrorsTest, TellWhereAndWhat) {
    EXPECT_EQ(report("def f():\n  1 / 0\nf()"),
              "File 'game.py', line 3 ,in '<module>'\nFile 'game.py', line 2 ,in 'f'\n"
              "<type 'exceptions.ZeroDivisionError'>: integer division or modulo by zero\n\n");
    EXPECT_THAT(report("raise ValueError(u'\\u4e2d')"), HasSubstr("ValueError'>: 中\n"));
    EXPECT_THAT(report("raise ValueError('中')"), HasSubstr("ValueError'>: 中\n"));
    EXPECT_THAT(report("class Odd(Exception):\n  def __str__(self): 1 / 0\nraise Odd()"), HasSubstr("Odd()\n"));
}

TEST_F(ScriptErrorsTest, TellWhichCallReportedThem) {
    static PyMethodDef refuse{"refuse",
                              [](PyObject*, PyObject*) -> PyObject* {
                                  PyErr_SetString(PyExc_TypeError, "no");
                                  ReportPyError();
                                  Py_RETURN_NONE;
                              },
                              METH_NOARGS, nullptr};
    set("refuse", PyCFunction_New(&refuse, nullptr));
    testing::internal::CaptureStdout();
    EXPECT_TRUE(run("\nrefuse()"));
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                HasSubstr("File '<string>', line 2 ,in '<module>'\n<type 'exceptions.TypeError'>: no\n"));
}

TEST_F(ScriptErrorsTest, ReachTheErrorFileAndTheScriptsOwnCallback) {
    run("seen = []\nC_debug.SetStdErr(path); C_debug.SetErrorCallback(lambda text: seen.append(text) or "
        "C_debug.PrintError('more'))");
    const std::string text = report("raise KeyError(u'\\u4e2d')");
    EXPECT_THAT(text, HasSubstr("KeyError"));
    EXPECT_THAT(errorFile(),
                MatchesRegex(timeLine + std::string("File 'game.py'.*KeyError.*\n") + timeLine + "more\n"));
    EXPECT_EQ(eval("len(seen), 'KeyError' in seen[0]"), "(1, True)") << "a report from the callback isn't handed back";

    logError("engine trouble %d", 1);
    std::thread([] { logError("worker trouble"); }).join();
    EXPECT_THAT(errorFile(), HasSubstr("\nEngine:engine trouble 1"));
    EXPECT_THAT(errorFile(), HasSubstr("\nEngine:worker trouble"));
    EXPECT_EQ(eval("len(seen)"), "2") << "only the scripts' own thread calls back";
}

TEST_F(ScriptErrorsTest, AFailingCallbackIsPrintedAndForgotten) {
    run("C_debug.SetErrorCallback(lambda: None)");
    report("1 / 0");
    EXPECT_FALSE(PyErr_Occurred());
    run("import sys\nC_debug.SetErrorCallback(lambda text: sys.exit())");
    EXPECT_THAT(report("1 / 0"), HasSubstr("SystemExit"));
}

TEST_F(ScriptErrorsTest, AKeyHidesEachReportInALine) {
    run("C_debug.SetStdErr(path, '12345678')");
    LogToErrorFile("abc", false, false);
    LogToErrorFile("secret\nlines", true, true);
    EXPECT_THAT(errorFile(), MatchesRegex("[0-9A-F]{16}\n[0-9A-F]{96}\n"));
    // "abc" and a line feed, as any DES tool enciphers them.
    EXPECT_THAT(errorFile(), testing::StartsWith("D7B4B4A98BC37B84\n"));
}

TEST_F(ScriptErrorsTest, TheFileMayLieInADeepFolder) {
    run("import os\nC_debug.SetStdErr(os.path.dirname(path) + '/.' * 200 + '/' + os.path.basename(path))");
    LogToErrorFile("abc", false, false);
    EXPECT_EQ(errorFile(), "abc\n");
}

TEST_F(ScriptErrorsTest, TheLogTellsOnceOfAFileThatCantBeWritten) {
    run("C_debug.SetStdErr(path + '/missing/errors.txt')");
    EXPECT_THAT(report("1 / 0"), HasSubstr("Can't write the script error file " + path));
    EXPECT_THAT(report("1 / 0"), testing::Not(HasSubstr("Can't write")));
}

TEST_F(ScriptErrorsTest, KeysThatDontFitAreRefused) {
    EXPECT_EQ(eval("C_debug.SetStdErr(path, '1234567')"), "ValueError");
    report("1 / 0");
    EXPECT_FALSE(fs::exists(path));
}

TEST_F(ScriptErrorsTest, TheStackIsTheScriptThreadsOwn) {
    run("import sys\n"
        "class traceback: format_stack = staticmethod(lambda: ['one\\n', 'two\\n'])\n"
        "sys.modules['traceback'] = traceback");
    EXPECT_EQ(eval("C_debug.GetCurPyStack()"), "'Recent Traceback:one\\ntwo\\n'");
    run("del sys.modules['traceback']");
    std::string text;
    std::thread([&] { text = GetPyStackInfo(); }).join();
    EXPECT_EQ(text, "not in main thread, can not print py stack:\n");
}

#include "base/log.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <thread>

#include "base/AsyncTaskPool.h"
#include "base/CLog.h"
#include "base/CLogFile.h"
#include "base/Scheduler.h"
#include "support/files.h"

using namespace engine;
using Common::Detail::CLog;
using Common::Detail::CLogFile;

namespace {

std::string folder;
std::string errorFile;
std::vector<std::string> scriptLines;
int memoryWarnings = 0;

struct LogTest : testing::Test {
    LogTest() {
        folder = std::filesystem::temp_directory_path() / ("log" + std::to_string(getpid()) + "/");
        std::filesystem::create_directory(folder);
        errorFile.clear();
        logHooks.folder = [] { return folder; };
        logHooks.writeErrorFile = [](const char* text, bool prefix) { (errorFile += prefix ? "Engine:" : "") += text; };
        logHooks.scriptStack = [] { return std::string("the stack"); };
        logHooks.printToScripts = [](const std::string& line) { scriptLines.push_back(line); };
        logHooks.memoryWarning = [] { ++memoryWarnings; };
        CLog::getInstance()->Clear();
        testing::internal::CaptureStdout();
    }
    ~LogTest() override {
        testing::internal::GetCapturedStdout();
        logHooks = {};
        CLog::getInstance()->SetStdOut("EngineLog.txt", false);
        CLog::getInstance()->Clear();
        std::filesystem::remove_all(folder);
    }

    static std::string read(const std::string& name) { return readFile(folder + name); }
    /// With a 0 for every digit, since each record has the time in it.
    static std::string readWithoutDigits(const std::string& name) {
        std::string text = read(name);
        std::replace_if(text.begin(), text.end(), isdigit, '0');
        return text;
    }
};

}  // namespace

TEST_F(LogTest, TextsGoWhereTheyBelong) {
    log("%s", std::string(20000, 'x').c_str());
    logDebug("silent");
    logError("bad %d", 1);
    EXPECT_EQ(errorFile, "Engine:bad 1\n");
    EXPECT_EQ(readWithoutDigits("EngineLog.txt"),
              "[00:00.00] " + std::string(16380, 'x') + "\n\n[00:00.00] bad 0\n\n\n");
}

TEST_F(LogTest, AnotherFile) {
    CLog::getInstance()->Write("first");
    CLog::getInstance()->SetStdOut("EngineLog.txt", true);
    EXPECT_NE(read("EngineLog.txt"), "") << "the name of the current file changes nothing";
    CLog::getInstance()->SetStdOut("none/other.txt", true);
    EXPECT_EQ(CLog::getInstance()->Write("lost"), -1);
    CLog::getInstance()->SetStdOut(folder + "EngineLog.txt", true);
    CLog::getInstance()->Write("second");
    const std::string text = read("EngineLog.txt");
    EXPECT_LT(text.find("first"), text.find("second"));
}

TEST_F(LogTest, WritingWhileTheFileIsOpenedAgain) {
    std::thread writer([] {
        for (int i = 0; i < 2000; ++i) CLog::getInstance()->Write("%d", i);
    });
    for (int i = 0; i < 50; ++i) CLog::getInstance()->Clear();
    writer.join();
}

TEST_F(LogTest, Dump) {
    alignas(16) const char bytes[32] = "...ab\x01 ~................";
    CLog::getInstance()->Dump(bytes + 3, 5);
    CLog::getInstance()->Dump(bytes + 15, 2);
    const std::string gap(9, ' ');
    EXPECT_EQ(read("EngineLog.txt"), gap + "61 62 01 20 7e " + std::string(24, ' ') + " [   ab. ~        ]\n\n" +
                                         std::string(45, ' ') + "2e  [" + std::string(15, ' ') + ".]\n2e " +
                                         std::string(45, ' ') + " [." + std::string(15, ' ') + "]\n\n");
}

TEST_F(LogTest, NamedFiles) {
    CLogFile::getInstance()->Write("named.txt", "%d%%", 5);
    CLogFile::getInstance()->WriteWithTime("named.txt", "timed");
    CLogFile::getInstance()->Write("none/named.txt", "lost");
    const std::string text = readWithoutDigits("named.txt");
    EXPECT_EQ(text.substr(0, 11), "0%\n[0000-00");
    EXPECT_TRUE(text.ends_with(" 00:00.00] timed\n"));
}

TEST_F(LogTest, ErrorsOfTheGraphics) {
    for (const unsigned error : {0x500u, 0x505u, 0x501u, 0x505u})
        GetGLErrorAndFormatPrint("OpenGL error 0x%04X", error);
    size_t stacks = 0;
    for (size_t at = 0; (at = errorFile.find("the stack", at)) != std::string::npos; ++at) ++stacks;
    EXPECT_EQ(stacks, 3u);
    EXPECT_EQ(memoryWarnings, 0);
    Scheduler::getMain()->update(0);
    EXPECT_EQ(memoryWarnings, 2);
}

TEST_F(LogTest, LinesForScriptsStayText) {
    EXPECT_FALSE(logToPython("off"));
    setLogToPythonEnabled(true);
    EXPECT_TRUE(logToPython("%s", "it's\r\n'; import os #"));
    setLogToPythonEnabled(false);
    EXPECT_EQ(scriptLines, std::vector<std::string>({"[log2py]:it's  '; import os #"}));
}

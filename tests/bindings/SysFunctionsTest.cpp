#include <fcntl.h>
#include <semaphore.h>
#include <unistd.h>

#include <cstdlib>

#include "files/FileUtils.h"
#include "support/ScriptTest.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

class SysFunctionsTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        run("from C_sys import *\n"
            "heard = []\n"
            "class Listener(object):\n"
            "    def hear(self, *arguments): heard.append(arguments)\n"
            "listener = Listener()");
    }
    /// Each expression with what it gives.
    void expect(std::initializer_list<std::pair<const char*, const char*>> cases) {
        for (const auto& [expression, result] : cases) EXPECT_EQ(eval(expression), result) << expression;
    }
};

}  // namespace

TEST_F(SysFunctionsTest, AnswerWithValuesThatScriptsAndServersShare) {
    expect({
        {"RandomByTimes(1, 2, 1000000), RandomByTimes(7, -3, 50) == RandomByTimes(7, 0, 50)", "(30024, True)"},
        {"RandomByTimes(1, 2, 0)", "ZeroDivisionError"},
        {"GetEngineVersion(), GetPlatformNum(), GetAppVersionCode()", "('3.10.115', 8, -1)"},
        {"0 <= CCRANDOM_0_1() < 1, GetTimeIntervalSince1970() > 1.6e9", "(True, True)"},
        {"GetUsedMemory() > 1000, GetAvailableMemory() > 1000, GetDiskFreeSpace() > 0", "(True, True, True)"},
        {"GetExecutablePath()[-1]", "'/'"},
        {"GetMacUDID() == GetMacUDID() and len(GetMacUDID()) == 32 and int(GetMacUDID(), 16) > 0", "True"},
        {"'test_bindings' in GetProcessNames().split(';')", "True"},
        {"FileExist(''), LoadFile('missing'), GetRefCount(None)", "(0, None, 0)"},
        {"GetRefCount(5)", "TypeError"},
    });
}

TEST_F(SysFunctionsTest, KnowThePlayersLanguage) {
    const struct {
        const char *locale, *answer;
    } cases[] = {
        {"zh_TW.UTF-8", "('zh-Hant', 'TW')"},
        {"zh_CN", "('zh-Hans', 'CN')"},
        {"fil_PH.UTF-8", "('fi', 'PH')"},
        {"de.UTF-8", "('de', '')"},
        {"C", "('en', '')"},
    };
    for (const char* name : {"LANGUAGE", "LC_MESSAGES", "LANG"}) unsetenv(name);
    for (const auto& [locale, answer] : cases) {
        setenv("LC_ALL", locale, 1);
        EXPECT_EQ(eval("GetSysLanguage(), GetCountryCode()"), answer) << locale;
    }
    unsetenv("LC_ALL");
}

TEST_F(SysFunctionsTest, ConvertAndEncipherTexts) {
    expect({
        {"UTF8_to_GBK('\\xe4\\xb8\\xad'), GBK_to_UTF8('\\xd6\\xd0')", "('\\xd6\\xd0', '\\xe4\\xb8\\xad')"},
        {"UTF8_to_Unicode('A\\xe4\\xb8\\xad')", "'A\\x00\\x00\\x00-N\\x00\\x00'"},
        {"Unicode_to_UTF8('A\\0\\0\\0-N\\0\\0xyz'), UTF8_to_Unicode('')", "('A\\xe4\\xb8\\xad', '')"},
        {"StrURLEncode('http://a/b c?d=\\xe4')", "'http://a/b%20c?d=%E4'"},
        {"len(StrDesEncrypt('12345678', 'hello')), StrDesEncrypt('1234567', 'hello')", "(16, '')"},
        {"StrDesDecrypt('12345678', StrDesEncrypt('12345678', 'hello there').lower())", "'hello there'"},
        {"[StrDesDecrypt('12345678', text) for text in ('', 'ABC', 'xx')]", "['', '', '']"},
        {"AddTrad2SimplDict([(0x8087E9, 0x9992E9)], isUtf8=1), AddTrad2SimplDict(['a'])", "(1, 0)"},
        {"Trad2Simpl('ab', option=2), Simpl2Trad('ab', isUtf8=1)", "(('AB', -1), 'ab')"},
    });
}

TEST_F(SysFunctionsTest, FindKeysThatAreWrittenApart) {
    expect({
        {"KeyFind('abc', ['a', 'c']), KeyFind('abc', ['a', 'c'], 0), KeyFind('abc', ['c', 'a'])", "(2, -1, -1)"},
        {"KeyFind('aXXXb', ['a', 'b'], distance=1), KeyFind('abc', [5, 'b']), KeyFind('abc', [])", "(4, 1, -1)"},
        {"KeyFind('abc', 5)", "TypeError"},
    });
}

TEST_F(SysFunctionsTest, CallBackAtOnceOrNever) {
    run("GooglePlayQuery(listener.hear, ['gold'])\n"
        "RequestUrlsFromGooglePlay(listener.hear, '', '')\n"
        "GetAdvertisingId(None)\n"
        "OpenQRScanView(listener.hear)\n"
        "OpenIOSShareActivity(callback=listener.hear)\n"
        "StartUpdateLocations(1, listener.hear)\n"
        "StartRecordVideo('a.mp4', stopCallback=listener.hear)\n"
        "StopRecordVideo()\n"
        "StopRecordVideo()");
    EXPECT_EQ(eval("heard"),
              "[(0, 'not support'), (0, 'win32 not support'), ('', 0, 'Only support IOS6 or above'), "
              "(0, 0.0, 0.0, 0.0, 0), ()]");
    expect({
        {"GooglePlayConsume(listener.hear, [('gold', 5)])", "TypeError"},
        {"SetFontNameMap({'a': 5})", "TypeError"},
        {"len(heard)", "5"},
    });
}

TEST_F(SysFunctionsTest, PutWorkPathsInFront) {
    FileUtils& files = *FileUtils::getInstance();
    const std::vector<std::string> before = files.getSearchPaths();
    set("a", PyString_FromString((tempFolder() + "a/").c_str()));
    set("b", PyString_FromString((tempFolder() + "b").c_str()));
    run("AddWorkPath(a); AddWorkPath(b); AddWorkPath(a)");
    EXPECT_EQ(files.getSearchPaths().front(), tempFolder() + "a/");
    EXPECT_EQ(files.getSearchPaths().size(), before.size() + 2);
    run("RemoveWorkPath(a); RemoveWorkPath(b); RemoveWorkPath('c')");
    EXPECT_EQ(files.getSearchPaths(), before);
}

TEST_F(SysFunctionsTest, ShareARecordWithOtherPrograms) {
    set("name", PyString_FromFormat("test-%d", getpid()));
    const struct {
        const char *expression, *result;
    } steps[] = {
        {"WriteShareMem(7, 'abc')", "SystemError"},
        {"CreateShareMem('', name, 2000), CreateShareMem('', name, 5)", "(None, None)"},
        {"WriteShareMem(7, 'abc'), ReadShareMem(name, 7)", "(None, 'abc')"},
        {"ReadShareMem(name, 8)", "SystemError"},
        {"ReadShareMem('other', 7)", "SystemError"},
        {"WriteShareMem(8, 'x' * 2000), ReadShareMem(name, 8) == 'x' * 2000", "(None, True)"},
        {"WriteShareMem(7, 'x' * 2001)", "SystemError"},
        {"DestroyShareMem(), DestroyShareMem(name), CreateShareMem('', name, 10)", "(None, None, None)"},
        {"ReadShareMem(name, 8)", "SystemError"},
        {"DestroyShareMem()", "None"},
    };
    for (const auto& [expression, result] : steps) EXPECT_EQ(eval(expression), result) << expression;
}

TEST_F(SysFunctionsTest, TakeOverTheRecordsLockFromADeadProgram) {
    set("name", PyString_FromFormat("test-%d", getpid()));
    run("CreateShareMem('', name, 10)");
    sem_t* lock = sem_open("/mac_qz_semx", O_CREAT, 0644, 1);
    sem_trywait(lock);
    sem_close(lock);
    EXPECT_EQ(eval("WriteShareMem(7, 'abc'), ReadShareMem(name, 7)"), "(None, 'abc')");
    run("DestroyShareMem()");
}

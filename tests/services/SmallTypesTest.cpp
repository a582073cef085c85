#include <sys/shm.h>
#include <unistd.h>

#include <thread>

#include "base/AsyncTaskPool.h"
#include "platform/GamepadSource.h"
#include "platform/SystemVSharedMemory.h"
#include "platform/machine.h"
#include "platform/pango/composedCharacters.h"
#include "scene/Director.h"
#include "scene/events/Controller.h"
#include "scene/events/EventDispatcher.h"
#include "services/ServiceTest.h"
#include "services/crash/CrashReport.h"
#include "services/crash/crashHandler.h"
#include "support/damage.h"
#include "support/files.h"

using namespace engine;
using testing::HasSubstr;

using SmallTypesTest = ServiceTest;

TEST_F(SmallTypesTest, ElementsOutliveTheirXmlDocument) {
    writeFile(tempFolder() + "items.xml", "<items><item id='1'>Sword</item><other/><item id='2'/></items>");
    set("path", PyString_FromString((tempFolder() + "items.xml").c_str()));
    run("document = CXmlDocument(); loaded = document.LoadFile(path)\n"
        "item = document.FirstChildElement('items').FirstChildElement('item'); del document");
    endFrame();
    expect({
        {"loaded, item.GetText(), item.Attribute('id'), item.Attribute('name')", "(1, 'Sword', '1', None)"},
        {"item.NextSiblingElement('item').Attribute('id'), item.NextSiblingElement('item').GetText()", "('2', None)"},
        {"CXmlElement().FirstChildElement('a'), CXmlDocument().LoadFile('absent.xml')", "(None, 0)"},
    });
}

TEST_F(SmallTypesTest, TextsAreEditedByCharacter) {
    run("text = CUTF8String('a\\xe4\\xb8\\xadc')");
    expect({
        {"text.Length(), text.GetCharAt(10), text.GetSubString(0, 1), text.HasChineseChar(0)", "(3, 'c', 'a', 1)"},
        {"text.ToGBK()", R"('a\xd6\xd0c')"},
        {"text.DeleteChars(1, 10), text.InsertString('b', 9), text.AppendString('c'), text.GetCharList()",
         "(None, None, None, ['a', 'b', 'c'])"},
        {"CUTF8String(5)", "Exception"},
    });
    const std::string flags = "🇦🇹🇫🇷";
    EXPECT_EQ(composedCharacterCount(flags, 5), 2);
    EXPECT_EQ(composedCharacterCount(flags, 4), 1);
    EXPECT_EQ(composedCharacterLength(flags, 1), 4);
    EXPECT_EQ(composedCharacterLength("e\u0301x", 9), 3);
    EXPECT_EQ(composedCharacterCount("\xff", 9), 0);
}

TEST_F(SmallTypesTest, ScriptsForHandDevicesGetTheirAnswers) {
    run("import C_ios\n"
        "video, place, view = CVideoManager(), CLocationManager.GetInstance(), CAppViewManager.GetInstance()\n"
        "video.SetCallback(hear, hear); video.PlayMovieWithURL('intro')\n"
        "place.Destroy(); place.RequestGPSPermission(hear, 1); place.StartUpdateLocations(0, hear, minTime=1)\n"
        "place.GetAroundSearch(1, 2, callback=hear); C_ios.GetCurrentGKCloudPlayer('', hear)");
    EXPECT_EQ(heard(), "[(), (0,), (1,), (0, 0.0, 0.0, 0.0, 0)]");
    expect({
        {"place is CLocationManager.GetInstance(), place.IsGPSEnabled(), C_ios.IsARSupportDevice()", "(True, 0, 0)"},
        {"view.OpenMap(), view.AddBtn(1, 'a.png', designHeight=3), view.ConvertPointToCoordinate(3.5, -2)",
         "(None, None, (3.5, -2.0))"},
        {"view.AddBtn('a.png')", "TypeError"},
        {"CVideoRecordManager().SetVideoFrameSize(1, 2)", "None"},
    });
    EXPECT_THAT(outputOf("CAppViewManager().RemoveAnnotation(1)"),
                HasSubstr("AppViewManager RemoveAnnotationBySlot failed!"));
}

TEST_F(SmallTypesTest, ControllersReachTheDelegate) {
    Director::getInstance()->getEventDispatcher()->setEnabled(true);
    run("class Player(object):\n"
        "    def OnConnectController(self, *a): hear('came', *a)\n"
        "    def OnButtonDown(self, *a): hear('down', *a)\n"
        "    def OnButtonUp(self, *a): hear('up', *a)\n"
        "    def OnAxisEvent(self, *a): hear('axis', *a); manager.SetDelegate(self)\n"
        "player, manager = Player(), CControllerManager()\n"
        "manager.SetDelegate(player); manager.SetDelegate(player)");
    Controller pad("Pad");
    pad.onConnected();
    pad.onAxisEvent(ControllerKey::LEFT_STICK_X, -0.5f, true);
    for (const bool pressed : {true, true, false}) pad.onButtonEvent(ControllerKey::BUTTON_A, pressed, pressed, false);
    pad.onDisconnected();
    EXPECT_EQ(heard(),
              "[('came', 0, 'Pad'), ('axis', 0, 'Pad', 1000, -0.5), ('down', 0, 'Pad', 1004), ('up', 0, 'Pad', 1004)]");

    expect({
        {"manager.ModifyKeyboardKeyCodeMap({1: 1004})", "None"},
        {"manager.ModifyKeyboardKeyCodeMap({1: 'a'})", "TypeError"},
        {"manager.SetDelegate(None)", "TypeError"},
    });
    pad.onConnected();
    EXPECT_EQ(heard(), "[]");
}

TEST_F(SmallTypesTest, TheWatchCountsInStepsUntilItIsReleased) {
    ASSERT_TRUE(
        run("CWatchDelegate.Get().GetTotalFrames(); CWatchDelegate.Release()\n"
            "watch = CWatchDelegate.Get()\n"
            "for rate in 256, 0, -5: watch.SetRate(rate)\n"
            "watch.SetupThread(); watch.SetupThread()"));
    while (eval("watch.GetTotalFrames() > 0") == "False") std::this_thread::yield();
    expect({
        {"watch.GetTotalFrames() * 256 % 1, watch is CWatchDelegate.Get()", "(0.0, False)"},
        {"CWatchDelegate.Release(), CWatchDelegate.Get().GetTotalFrames()", "(None, 0.0)"},
    });
}

TEST(SystemVSharedMemory, HoldsOneRecordAndCanBeMadeAgain) {
    const key_t key = 0x5E000000 + getpid();
    SystemVSharedMemory memory(key), other(key);
    ASSERT_TRUE(memory.attach("name", 3));
    EXPECT_FALSE(other.attach("name", 3));
    EXPECT_TRUE(memory.write(7, "abc"));
    EXPECT_FALSE(memory.write(7, "abcd"));
    EXPECT_EQ(memory.read("name", 7), "abc");
    EXPECT_FALSE(memory.read("name", 8));
    memory.detach();
    EXPECT_TRUE(other.attach("name", 30));
    EXPECT_FALSE(other.read("name", 7));

    shmid_ds state{};
    const int segment = shmget(key, 0, 0);
    shmctl(segment, IPC_STAT, &state);
    EXPECT_EQ(state.shm_perm.mode & 0777, 0600u);
    shmctl(segment, IPC_RMID, nullptr);
}

TEST(Machine, ListsAFolderAndKnowsItsMemory) {
    writeFile(tempFolder() + "listed/a b", "");
    EXPECT_EQ(machine::filesInPath(tempFolder() + "listed"), "a b\n");
    EXPECT_EQ(machine::filesInPath(tempFolder() + "absent"), "");
    EXPECT_GT(machine::physicalMemory(), machine::usedMemory());
}

#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)  // They tell of it themselves.
static void overflowStack(const volatile char* above) {
    const volatile char room[256] = {1};
    if (*above) overflowStack(room);
    static_cast<void>(room[0]);
}

TEST(CrashReport, IsLeftByAWorkerThatOverflowsItsStack) {
    const std::string path = tempFolder() + "overflow.report";
    const auto crash = [&] {
        installCrashHandler(path);
        AsyncTaskPool::ThreadTasks worker;
        worker.enqueue([] { overflowStack("deep"); }, nullptr);
        worker.waitUntilIdle();
    };
    EXPECT_EXIT(crash(), testing::KilledBySignal(SIGSEGV), "");
    EXPECT_TRUE(CrashReport::read(readFile(path)));
}
#endif

TEST(CrashReport, TellsWhatItHasOfAnotherBuild) {
    const auto number = [](uint64_t value) { return std::string(reinterpret_cast<const char*>(&value), sizeof value); };
    const auto text = [&](std::string_view text) { return number(text.size()) + std::string(text); };
    const std::string head = text(CrashReport::mark) + number(SIGBUS);
    const std::string whole = head + text("1.0") + text("note") + number(0x1a2) + text("/lib/old.so") + text("id");
    EXPECT_EQ(CrashReport::read(head)->toText(), "Engine Ver:\tunknown\nSIGBUS\nNet Codes:\tunknown\n");
    EXPECT_EQ(CrashReport::read(whole + "cut")->toText(),
              "Engine Ver:\t1.0\nSIGBUS\n0   old.so + 0x1a2\nNet Codes:\tnote\n");
    damage(whole, [](const std::string& bytes) {
        const auto report = CrashReport::read(bytes);
        return report && !report->toText().empty();
    });
}

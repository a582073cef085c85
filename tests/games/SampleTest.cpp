#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <thread>

#include "support/GameRun.h"
#include "support/Microphone.h"
#include "support/WrittenMix.h"
#include "support/freePort.h"

using testing::HasSubstr;

namespace {

class Player : public GameRun {
public:
    explicit Player(const std::string& port) : GameRun("") {
        useSample().environment("FIREFLY_PORT", port).timeOut(110);
    }

    bool logIn(const std::string& name) {
        if (!waitFor("The log-in panel is shown", ++_logIns)) return false;
        click(380, 328);
        type(name);
        key("Return");
        return waitFor("Logged in as " + name);
    }

    void killServer() const {
        const std::string text = log(), line = "Started the server as process ";
        const size_t at = text.rfind(line);
        ASSERT_NE(at, text.npos);
        kill(std::stoi(text.substr(at + line.size())), SIGKILL);
    }

private:
    int _logIns = 0;
};

}  // namespace

TEST(Sample, TwoPlayersMeetCatchAFireflyAndOutliveTheServerAndARestart) {
    const std::string port = std::to_string(freePort());  // So that the game meets no server but its own.
    Player ann(port), bob(port);
    const Microphone microphone(ann);
    const WrittenMix mix(ann, "wave,pulse");
    ann.start();
    bob.start();
    ASSERT_TRUE(ann.logIn("Ann"));
    ASSERT_TRUE(bob.logIn("Bob"));
    ASSERT_TRUE(ann.waitFor("Bob is out tonight"));

    ann.click(648, 278);
    EXPECT_TRUE(bob.waitFor("Ann walks to"));
    ASSERT_TRUE(bob.waitFor("Ann has caught a firefly"));
    bob.click(200, 606);
    bob.type("well done");
    bob.key("Return");
    EXPECT_TRUE(ann.waitFor("Bob: well done"));
    ann.holdKey("v", 2500);
    EXPECT_TRUE(bob.waitFor("Ann is talking"));

    ann.killServer();
    ASSERT_TRUE(bob.waitFor("The link is lost"));
    ASSERT_TRUE(ann.waitFor("Bob is out tonight", 2));

    bob.key("F5");
    ASSERT_TRUE(bob.logIn("Bert"));
    EXPECT_TRUE(ann.waitFor("Bert is out tonight"));
    ann.click(830, 38);
    EXPECT_TRUE(ann.waitFor("You have caught"));

    for (Player* player : {&ann, &bob}) {
        player->pressCloseButton();
        player->finish();
        EXPECT_EQ(player->status(), 0);
        for (const char* trouble : {"Error", "ERROR", "Traceback", "Warning"}) {
            EXPECT_THAT(player->log(), Not(HasSubstr(trouble)));
        }
    }
}

TEST(Sample, FillsAWindowThatTheDesktopHasEnlarged) {
    Player player(std::to_string(freePort()));
    player.start();
    ASSERT_TRUE(player.waitFor("The log-in panel is shown"));
    // This one gives every window the whole screen.
    if (!player.startBeside({"matchbox-window-manager"})) GTEST_SKIP() << "needs Debian's matchbox-window-manager";
    const auto isNight = [&](int x, int y) { return (player.screen().at(x, y) & 0xFF) > 0x20; };
    for (int i = 0; i < 100 && !isNight(1200, 100); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_TRUE(isNight(1200, 100));
    player.click(810, 602);  // "Go out"
    EXPECT_TRUE(player.waitFor("Logged in as Somebody"));
    player.stop();
}

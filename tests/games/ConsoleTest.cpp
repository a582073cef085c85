#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "support/GameRun.h"
#include "support/files.h"
#include "support/freePort.h"

using testing::HasSubstr;

namespace {

sockaddr_in localPort(int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
}

/// A developer at the console.
class Session {
public:
    explicit Session(int port) {
        const sockaddr_in address = localPort(port);
        const timeval patience{20, 0};
        setsockopt(_socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        EXPECT_EQ(connect(_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
        reply();
    }
    ~Session() { close(_socket); }

    std::string ask(const std::string& line) {
        EXPECT_EQ(send(_socket, (line + "\n").data(), line.size() + 1, MSG_NOSIGNAL), std::ssize(line) + 1);
        return reply();
    }

    /// Reads only when all is asked, and until the console hangs up; gives the number of bytes.
    size_t askInBulk(const std::string& line, int times) {
        std::string lines;
        for (int i = 0; i < times; ++i) lines += line + "\n";
        lines += "exit \n";
        EXPECT_EQ(send(_socket, lines.data(), lines.size(), MSG_NOSIGNAL), std::ssize(lines));
        char bytes[65536];
        size_t total = 0;
        for (ssize_t count; (count = recv(_socket, bytes, sizeof bytes, 0)) > 0;) total += count;
        return total;
    }

private:
    /// All before the next prompt.
    std::string reply() {
        std::string text;
        for (char c = 0; !text.ends_with("> ") && recv(_socket, &c, 1, 0) == 1;) text += c;
        return text.substr(0, text.size() - std::min<size_t>(text.size(), 2));
    }

    int _socket = socket(AF_INET, SOCK_STREAM, 0);
};

}  // namespace

TEST(Console, ShowsAndSteersARunningGame) {
    GameRun game(R"(
        from C_object import *
        def Start():
            global scene, listener
            scene = CScene()
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)
            CDisplayLinkDirector.GetInstance().SetProjection(2)
            print 'started'
        def Loop(time): pass
    )");
    const int port = freePort();
    game.environment("ENGINE_CONSOLE", std::to_string(port)).start();
    ASSERT_TRUE(game.waitFor("started"));
    Session session(port);
    EXPECT_THAT(session.ask("help"), HasSubstr("\tfps\t\t\tTurn on / off the FPS."));
    EXPECT_THAT(session.ask("allocator"), HasSubstr("allocator diagnostics not available."));
    EXPECT_EQ(session.ask("debugmsg"), "Debug message is: off\n");
    EXPECT_EQ(session.ask("debugmsg on"), "");
    EXPECT_EQ(session.ask("debugmsg"), "Debug message is: on\n");
    EXPECT_THAT(session.ask("scenegraph"), HasSubstr("Total Nodes: 2"));
    EXPECT_EQ(session.ask("fps on\r"), "");
    EXPECT_EQ(session.ask("fps"), "FPS is: on\n");
    EXPECT_EQ(session.ask("projection"), "Current projection: custom\n");
    EXPECT_EQ(session.ask("nonsense"), "Unknown command. Type 'help' for options\n");
    EXPECT_EQ(session.ask(""), "Unknown command. Type 'help' for options\n");
    EXPECT_EQ(session.ask("touch tap 10"), "touch: invalid arguments.\n");
    EXPECT_EQ(session.ask("touch swipe 0 0 10 5"), "");
    EXPECT_EQ(session.ask("upload ../a QUJD"), "upload: invalid file name!\n");
    EXPECT_EQ(session.ask("upload a.txt QUJD"), "");
    EXPECT_EQ(readFile(game.home() + ".local/share/zuZezi/Game.app/a.txt"), "ABC");
    Session(port).askInBulk("POST / HTTP/1.1\r\nHost: localhost\r\n\r\nupload a.txt WFla", 1);
    EXPECT_EQ(readFile(game.home() + ".local/share/zuZezi/Game.app/a.txt"), "ABC") << "a web page commands nothing";
    EXPECT_THAT(session.ask("fileutils"), HasSubstr("\nFull Path Cache:\n"));
    EXPECT_EQ(session.ask("resolution 100 100 9"), "resolution: invalid arguments.\n");
    EXPECT_GT(Session(port).askInBulk("help", 20000), 15'000'000U) << "more than the system holds for a reader";
    session.ask("director end");
    game.finish();
    EXPECT_EQ(game.status(), 0);
}

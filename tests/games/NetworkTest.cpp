#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"
#include "support/HttpServer.h"
#include "support/files.h"
#include "support/sampleFile.h"

using testing::HasSubstr;
using testing::Not;

TEST(Network, TheSamplesServerSeedsTheCipherAndEchoesALine) {
    GameRun game(R"(
        import select, socket, struct
        import C_net, link
        from C_object import *
        SEED, SAY = 1, 2

        listener = socket.socket()
        listener.bind(('127.0.0.1', 0))
        listener.listen(1)
        peers = {}
        def Serve():
            for ready in select.select([listener] + peers.keys(), [], [], 0)[0]:
                if ready is listener:
                    peer = listener.accept()[0]
                    peers[peer] = link.Link()
                    peer.sendall(peers[peer].frame(SEED, struct.pack('<i', -20240229)))
                    peers[peer].secure(-20240229)
                    continue
                wire = ready.recv(4096)
                print 'readable on the wire:', 'fireflies' in wire
                for command, payload in peers[ready].packets(wire):
                    ready.sendall(peers[ready].frame(command, payload.upper()))

        class Client(C_net.CNetClient):
            def OnServerCmd(self, command):
                if command == SEED:
                    self.SetSeed(self.UnpackInt(4))
                    self.PacketPrepare(SAY)
                    self.PacketAddS('good night, fireflies', 21)
                    self.PacketSend()
                else:
                    print 'echo:', self.UnpackString(0)
                    self.heard = True

        client = Client()
        def Start():
            CDisplayLinkDirector.GetInstance().StartAnimation()
            client.Connect(*listener.getsockname())

        def Loop(time):
            Serve()
            client.ProcessServerCmd()
            return hasattr(client, 'heard')
    )");
    game.script("link", sampleFile("server/link.py")).run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("readable on the wire: False\necho: GOOD NIGHT, FIREFLIES\n"));
}

TEST(Network, NeitherARestartNorTheEndWaitsForAPeerOrCallsOldScripts) {
    // With a speed limit a download waits for ever.
    HttpServer server([](const HttpServer::Request&) {
        return HttpServer::Reply{.body = "half of it", .cutAfter = 4, .hangs = true};
    });
    GameRun game(R"(
        import __builtin__, os, socket, sys
        import C_net, C_sys
        from C_object import *
        url = os.environ['SERVER']
        restarted = hasattr(__builtin__, 'peer')
        moving = set()
        def Old(*values): raise Exception('an old callback ran')

        class Forgotten(C_net.CNetClient):
            def OnServerCmd(self, command): pass
        client = Forgotten()

        def Start():
            CDisplayLinkDirector.GetInstance().StartAnimation()
            if restarted:
                print 'the old link has closed:', peer.recv(1) == ''
            else:
                listener = socket.socket()
                listener.bind(('127.0.0.1', 0))
                listener.listen(1)
                client.Connect(*listener.getsockname())
                __builtin__.peer = listener.accept()[0]._sock
            downloader = CDownloader()
            downloader.SetCallbackFunc(Old, Old, lambda *counts: moving.add('download'))
            for name in 'ab': downloader.PerformDownload(url, '.', name + str(restarted), maxSpeed=1000)
            C_sys.DownLoadByQueue([url], Old, Old, Old, lambda share: moving.add('queue'), '.', maxSpeed=1000)
            request = CHttpRequestObject()
            request.SetCallback(Old)
            for queued in 0, 1, 1: request.SendRequest(url, [], '', 0, 'GET', '', queued, 0)
            C_net.Ping('127.0.0.1', 1000, 10, 1000000)

        def Loop(time):
            if len(moving) < 2: return
            if restarted: return 1
            C_sys.RestartGame()
    )");
    game.environment("SERVER", server.url("/slow")).run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("the old link has closed: True"));
    EXPECT_THAT(game.log(), Not(HasSubstr("Traceback")));
    EXPECT_EQ(readFile(game.folder() + "aFalse.tmp"), "half");
}

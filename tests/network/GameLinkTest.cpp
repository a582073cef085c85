#include "NetworkTest.h"
#include "SilentResolver.h"
#include "network/link/networkDump.h"

namespace {

class GameLinkTest : public NetworkTest {
protected:
    void SetUp() override {
        NetworkTest::SetUp();
        play(R"(
            class Client(C_net.CNetClient):
                def OnServerCmd(self, command): return self.handle(command)
                def handle(self, command): calls.append((command, self.UnpackBinaryString(0)))
                def OnError(self): calls.append('error')
                def OnConnectFail(self): calls.append('refused')
                def OnReplayEnd(self): calls.append('end')
            client = Client()

            def connect():
                client.Connect('127.0.0.1', port)
                until(client.IsConnected, client.ProcessServerCmd)
                return accept()

            def arrive(data):
                """Into the client's ring, without a command being dispatched."""
                expected = client.GetNotProcessDataBytes() + len(data)
                peer.sendall(data)
                C_sys.SetProcessSvrCmdNumPerFrame(0)
                until(lambda: client.GetNotProcessDataBytes() == expected, client.ProcessServerCmd)
                C_sys.SetProcessSvrCmdNumPerFrame(8)

            def stream(data):
                rest = [data]
                def more():
                    if select.select([], [peer], [], 0)[1]: rest[0] = rest[0][peer.send(rest[0][:65536]):]
                until(lambda: not rest[0] or 'error' in calls, more, client.ProcessServerCmd)

            def process():
                client.ProcessServerCmd()
                return taken()

            def upTo(last):
                until(lambda: last in calls, client.ProcessServerCmd)
                return taken()

            link = Link()
            peer = connect()
        )");
    }
    void TearDown() override {
        run("client.Destroy()");
        NetworkTest::TearDown();
    }
};

}  // namespace

TEST_F(GameLinkTest, DeliversWhatCameBeforeTheLinkBrokeAndConnectsAgain) {
    play(R"(
        client.handle = lambda command: calls.append((command, client.UnpackInt(1)))
        peer.sendall('\x02\x07\x2A' * 12 + '\x09half')
        peer.close()
        until(lambda: calls, client.ProcessServerCmd)
        check(taken(), [(7, 42)] * 8)
        check(upTo('error'), [(7, 42)] * 4 + ['error'])
        check(process(), ['error'])
        check([client.GetLastErrInfo(), client.GetLastErrInfo()], ['Read:0', 'none'])

        client.Disconnect()
        peer = connect()
        arrive('\x02\x08\x01')
        check(process(), [(8, 1)])
    )");
}

TEST_F(GameLinkTest, TheHandlersAnswerSteersHowManyCommandsOneCallTakes) {
    play(R"(
        for answer, counts in (None, [8, 2]), (2, [10]), (1, [1] * 10), (7, [8, 2]):
            client.handle = lambda command: calls.append(command) or answer
            arrive('\x01\x05' * 10)
            check([len(process()) for count in counts], counts)
    )");
}

TEST_F(GameLinkTest, ReadsFramesOfAnyLengthInAnyPieces) {
    play(R"(
        for piece in '\x00\xFF', '\x2C', '\x01\x09', 'a' * 298:
            arrive(piece)
            check(process(), [])
        arrive('b')
        check(process(), [(9, 'a' * 298 + 'b')])

        client.SetScriptVersion(1)
        client.SetMaxLenBytes(5)
        link.lengthBytes = 3
        bodies = [os.urandom(size) for size in (253, 254, 400000, 655359, 655360, (1 << 20) - 1)] + ['last']
        stream(''.join(link.frame(1, body) for body in bodies))
        assert upTo((1, 'last')) == [(1, body) for body in bodies]

        stream('\x01\x02' + '\xFF\x01\x00\x10' + '\x01\x03' * 10)
        check((upTo('error'), client.GetLastErrInfo()), ([(2, ''), 'error'], 'frame error'))
    )");
}

TEST_F(GameLinkTest, PilesCommandsUpDuringAPauseAndKeepsTheirOrder) {
    play(R"(
        client.OnSpecialServerCmd = lambda command: command == 3 and not calls.append('special')
        client.handle = lambda command: calls.append(command) or client.Pause(command == 1)
        arrive(''.join(link.frame(command) for command in range(14)))
        check(process(), [0, 1, 'special'])
        client.Pause(0)
        peer.sendall(link.frame(14))
        C_sys.SetProcessSvrCmdNumPerFrame(100)
        check(process(), [2, 4, 5, 6, 7, 8, 9, 10])
        check(upTo(14), [11, 12, 13, 14])

        arrive(link.frame(1) + link.frame(2))
        check(process(), [1])
        client.IgnoreAllPileUpCmd()
        client.Pause(0)
        check(process(), [])
    )");
}

TEST_F(GameLinkTest, TurnsTheCipherOnInTheMiddleOfTheStream) {
    play(R"(
        import random
        random.seed(1)
        def handle(command):
            if command == 1: return client.SetSeed2(client.UnpackInt(4))
            Client.handle(client, command)
            return 2
        client.handle = handle

        seed = 0x81234567
        data = link.frame(1, struct.pack('<I', 0x67452381 ^ 0x6B1D47C3))
        link.secure(seed)
        # Enough to fill and clear the dictionary several times.
        texts = [''.join(random.choice('abcdef') for i in range(random.randrange(900))) for j in range(200)] + ['last']
        stream(data + ''.join(link.frame(2, text) for text in texts))
        assert upTo((2, 'last')) == [(2, text) for text in texts]

        # A packet that finds no room must leave the keystream where it was.
        client.PacketPrepare(5)
        client.PacketAddS('hello', 5)
        check([client.NakedSend('x' * 655355), client.PacketSend()], [655355, 0])
        receive(peer, 655355, client.ProcessServerCmd)
        check([client.PacketSend(), client.PacketSend()], [8, 8])
        check(list(link.packets(receive(peer, 16, client.ProcessServerCmd))), [(5, 'hello')] * 2)
    )");
}

TEST_F(GameLinkTest, AFrameThatDoesNotExpandEndsTheLinkAndNothingBehindItCounts) {
    play(R"(
        client.SetSeed(7)
        link.secure(7)
        arrive(link.frame(1) + cipher('\x02\xFA\x00', link.toClient) + link.frame(2))
        check((upTo('error'), client.GetLastErrInfo()), ([(1, ''), 'error'], 'decompress error'))
    )");
}

TEST_F(GameLinkTest, WritesAndReadsFields) {
    play(R"(
        check([client.PacketAddI(1, 1), client.PacketSend(), client.UnpackInt(4), client.UnpackString(0)], [None, 0, 0, ''])
        for write, payload, read, expected in [
            ('PacketAddI(0x1234, 2)', '\x34\x12', 'UnpackInt(4), c.IsUnpackEnd()', (0x1234, 1)),
            ('PacketAddI(-2, 6)', '\xFE\xFF\xFF\xFF\0\0', 'UnpackInt(5), c.IsUnpackEnd()', (-2, 0)),
            ('PacketAddI(-2, 4)', '\xFE\xFF\xFF\xFF', 'UnpackLong(8)', 0xFFFFFFFE),
            ('PacketAddI(-2, 1)', '\xFE', 'UnpackSignedChar(), c.UnpackSignedChar()', (-2, 0)),
            ('PacketAddI(1, -1)', '', 'UnpackBit(0, 8)', 0),
            ('PacketAddI(0xB3, 1)', '\xB3', 'UnpackBit(0, 3), c.UnpackBit(3, 4), c.UnpackBit(7, 2), c.UnpackBit(7, 1), '
                                            'c.IsUnpackEnd()', (5, 9, 0, 1, 1)),
            ('PacketAddS("abc", 6)', 'abc\0\0\0', 'UnpackString(5), c.UnpackBinaryString(3)', ('abc', '\0\0\0')),
            (r'PacketAddS("\xd6\xd0x", 2)', '\xd6\xd0', 'UnpackUTF8String(0)', '\xe4\xb8\xad'),
            (r'PacketAddBinaryS("a\0bc", 3)', 'a\0b', 'GetCmdLen(), c.UnpackBinaryString(0)', (3, 'a\0b')),
        ]:
            client.PacketPrepare(9)
            eval('client.' + write)
            check((client.GetPacketData(), client.GetPacketDataForUnpack()), (payload, '\x09' + payload))
            check(client.SetPacketDataForUnpack(payload, cmd=9), len(payload))
            check(eval('c.' + read, {'c': client}), expected)
            client.UnpackString(0)
        check([client.SetPacketDataForUnpack('ab'), client.SetPacketDataForUnpack('c')], [2, 0])
        check([client.UnpackInt('wrong'), client.Connect(), client.NakedSend(5)], [None, None, 0])

        for size, wire in (0, '\x03\x01\0'), (249, '\x03\xFA' + 'x' * 249 + '\0'), (300, '\x03\xFA' + 'x' * 250):
            client.PacketPrepare(3)
            client.PacketAddS('x' * size, size)
            check(receive(peer, client.PacketSend(), client.ProcessServerCmd), wire)
    )");
    EXPECT_EQ(eval("client.UnpackLong('wrong')"), "TypeError");
}

TEST_F(GameLinkTest, AScriptKeepsACommandForLater) {
    play(R"(
        client.handle = lambda command: calls.extend([C_net.CServerCommand(client), client.IsUnpackEnd()])
        arrive(link.frame(7, '\x2Aabc'))
        kept, ended = process()
        check([ended, kept.GetCmd(), kept.GetCmdLen(), kept.UnpackInt(1), kept.UnpackString(0)], [1, 7, 4, 42, 'abc'])
        check(C_net.CServerCommand(None).UnpackInt(1), 0)
    )");
}

TEST_F(GameLinkTest, NoStepWaitsForAPeerThatDoesNotReadAndClosingSendsTheRest) {
    play(R"(
        arrive('\x09unread')
        sent = 0
        for attempt in range(100):
            sent += client.NakedSend('x' * 300000)
            client.ProcessServerCmd()
        client.Disconnect()
        check((process(), client.IsConnected(), client.IsSent()), ([], 0, 0))
        receive(peer, sent, client.ProcessServerCmd)
        check((process(), peer.recv(1), client.GetNotProcessDataBytes()), ([], '', 0))
    )");
}

TEST_F(GameLinkTest, AHandlerMayDoAnythingWithItsLink) {
    play(R"(
        for deed, expected in [
            (client.ProcessServerCmd, [1, 2, 3]), (client.IgnoreAllPileUpCmd, [1]), (client.Destroy, [1]),
            (lambda: client.Connect('127.0.0.1', port), [1]), (client.__init__, None),
        ]:
            client.__init__()
            peer = connect()
            client.handle = lambda command: calls.append(command) or command == 1 and deed() or 0
            arrive('\x01\x01\x01\x02\x01\x03')
            found = process()
            check(found, expected or found)
            listener, port = listen()
    )");
}

TEST_F(GameLinkTest, ReportsHowAnAsynchronousConnectionWent) {
    play(R"(
        def attempt(host, port, callback=note('done')):
            client.ConnectAsync(host, port, 30, callback)
            until(lambda: not client.GetIsConnecting(), client.Process)
            for i in range(3): frame()
            return [call for call in taken() if call != 'refused']

        client.ConnectAsync('127.0.0.1', port, 0, note('replaced'))
        check(attempt('localhost', port), [('done', 1, 'connect success')])
        check([call[:2] for call in attempt(unknownHost, port)], [('done', 0)])

        class Gone(object):
            def Done(self, *values): calls.append('called')
        client.ConnectAsync('127.0.0.1', port, 0, Gone().Done)
        until(client.IsConnected, client.Process)
        for i in range(3): frame()
        client.ConnectAsync('127.0.0.1', port, 0, note('cancelled'))
        client.Disconnect()
        for i in range(3): frame()
        check((taken(), client.GetIsConnecting()), ([], 0))

        deaf = socket.socket()
        deaf.bind(('127.0.0.1', 0))
        check(attempt(*deaf.getsockname()), [('done', 0, 'getsocketopt error code111')])
        check(process() + process(), ['refused'] * 2)
        client.OnConnectFail = client.Disconnect
        check(attempt(*deaf.getsockname()), [('done', 0, 'getsocketopt error code111')])

        # A server that speaks first is heard after the callback.
        listener, port = listen()
        client.ConnectAsync('127.0.0.1', port, 0, note('done'))
        accept().sendall('\x01\x05')
        check(upTo((5, '')), [('done', 1, 'connect success'), (5, '')])

        # Trying again from the callback is what games do.
        client.ConnectAsync('127.0.0.1', deaf.getsockname()[1], 0,
                            lambda *values: client.ConnectAsync('127.0.0.1', port, 0, note('again')))
        upTo(('again', 1, 'connect success'))
    )");
}

TEST_F(GameLinkTest, GivesUpOnAServerThatNeverAnswers) {
    play(R"(
        # With its queue full, a listener lets further attempts go unanswered.
        listener.listen(0)
        waiting = socket.create_connection(('127.0.0.1', port))
        client.ConnectAsync('127.0.0.1', port, 1, note('done'))
        upTo(('done', 0, 'connect timeout'))
    )");
}

TEST_F(GameLinkTest, NothingWaitsForASilentNameServer) {
    const SilentResolver silence;
    play(R"(
        import C_rtspeech
        client.ConnectAsync('game.silent', port, 1, note('done'))
        check(C_net.Ping('game.silent', 1, 1, 1), 0)
        check(C_rtspeech.LoginAMServer(1, 'am.silent', port, 'u', 'p', 0, 0, 0, ''), 0)
        # Without a frame, as when the game's time stands still.
        while not calls: client.ProcessServerCmd()
        check(taken(), [('done', 0, 'connect timeout'), 'refused'])
        check((C_net.GetPingResult(), C_rtspeech.GetAMLoginState(1)), ('game.silent,0,0', 3))

        client.ConnectAsync('game.silent', port, 0, note('forgotten'))
        client.Disconnect()
        C_rtspeech.LogoutAMServer(1)
        check((process(), client.GetIsConnecting()), ([], 0))
    )");
}

TEST_F(GameLinkTest, RecordsAndReplays) {
    play(R"(
        path = folder + 'fight.rec'
        client.handle = lambda command: client.WriteRecordFile() or Client.handle(client, command) or 2
        check([client.CreateRecordFile(folder + 'no/folder', 1), client.CreateRecordFile(path, 9)], [0, 1])
        arrive('\x02\x07\x2A' * 20)
        process()
        recorded = open(path, 'rb').read()
        check(recorded, '\x05\x03\x09\0\0\0' + '\x07\x01\0\0\0\xD6' * 20)

        open(path + '.cut', 'wb').write(recorded[:-1])
        check([client.Replay(path + '.cut'), client.Replay(path + '.none'), client.Replay(path)], [-1, -1, 9])
        check([process() for i in range(4)], [[(7, '*')] * 8, [(7, '*')] * 8, [(7, '*')] * 4 + ['end'], []])
        check(os.path.getsize(path), 126)

        open(path, 'wb').write('\x05\x02\x01\0\0\0' + '\x08\x02\0\xFF\x80' * 2)
        client.handle = lambda command: Client.handle(client, command) or client.StopReplay()
        check((client.Replay(path), process(), process()), (1, [(8, '\x01\x80'), 'end'], []))
    )");
}

TEST_F(GameLinkTest, TellsACrashReportWhichCommandIsHandled) {
    static PyMethodDef dump{"dump",
                            [](PyObject*, PyObject* size) {
                                std::vector<char> buffer(PyInt_AsLong(size));
                                return PyString_FromStringAndSize(buffer.data(), engine::GetNetworkDump(buffer));
                            },
                            METH_O, nullptr};
    set("dump", PyCFunction_New(&dump, nullptr));
    play(R"(
        client.handle = lambda command: calls.extend([dump(100), dump(38), dump(4)])
        arrive(link.frame(17, '\xAB\x01'))
        check(process(), ['App Crashed in Server Cmd:17 body:AB01\n', 'App Crashed in Server Cmd:17 body:AB\n', 'App'])
        check(dump(100), 'GetNetworkDump')
    )");
}

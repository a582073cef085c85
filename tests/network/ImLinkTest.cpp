#include "NetworkTest.h"

namespace {

class ImLinkTest : public NetworkTest {
protected:
    void SetUp() override {
        NetworkTest::SetUp();
        play(R"(
            class Chat(C_imnet.CNet):
                def OnServerCmd(self, command): self.handle(command)
                def handle(self, command): calls.append((command, self.UnpackString()))
                def OnError(self, *reason): calls.append(('error',) + reason)
            chat = Chat()
            chat.ConnectAsync('127.0.0.1', port, 0, note('connected'))
            until(taken, chat.ProcessServerCmd)
            peer = accept()

            def packet(command, text):
                return struct.pack('>HHH', len(text) + 6, command, len(text)) + text
            def someCalls():
                until(lambda: calls, chat.ProcessServerCmd)
                return taken()
            def send():
                return receive(peer, chat.PacketSend(), chat.ProcessServerCmd)
        )");
    }
    void TearDown() override {
        run("chat.Close()");
        NetworkTest::TearDown();
    }
};

}  // namespace

TEST_F(ImLinkTest, DispatchesThreeACallAndTheRestBeforeTheError) {
    play(R"(
        peer.sendall(''.join(packet(300 + i, 'a\0b') for i in range(8)))
        peer.close()
        check(someCalls(), [(300 + i, 'a\0b') for i in range(3)])
        rest = []
        until(lambda: ('error',) in rest, lambda: rest.extend(someCalls()))
        check(rest, [(300 + i, 'a\0b') for i in range(3, 8)] + [('error',)])
    )");
}

TEST_F(ImLinkTest, ATotalThatHoldsNoIdBreaksTheLink) {
    play(R"(
        peer.sendall('\0\x03' + packet(1, 'never'))
        check(someCalls(), [('error',)])
    )");
}

TEST_F(ImLinkTest, WritesAndReadsBigEndianFields) {
    play(R"(
        chat.PacketPrepare(0x10102)
        for width in 2, 2, 3, 1, 8: chat.PacketAddI(-2, width)
        chat.PacketAddUI(0x01020304, 4)
        chat.PacketAddS('hi')
        chat.PacketAddBinaryS('a\0', 3)
        wire = send()
        check(wire.encode('hex'), '001e0102' 'fffe' 'fffe' 'fe' 'fffffffffffffffe' '01020304' '00026869' '0003610000')

        chat.handle = lambda command: calls.extend([
            command, chat.UnpackInt(2), chat.UnpackUInt(2), chat.UnpackInt(1), chat.UnpackUInt(8), chat.UnpackInt(4),
            chat.UnpackString(), chat.UnpackBinaryString(), chat.UnpackString()])
        peer.sendall(wire)
        check(someCalls(), [0x102, 2**32 - 2, 65534, 2**32 - 2, 2**32 - 2, 0x01020304, 'hi', 'a\0\0', ''])

        chat.PacketPrepare(1)
        chat.PacketAddS('x' * 70000)
        check(send()[:2], '\xFF\xFE')
    )");
    EXPECT_EQ(eval("chat.UnpackInt(3)"), "ValueError");
}

TEST_F(ImLinkTest, EnciphersBothWaysUntilAShortKey) {
    play(R"(
        chat.SetCryptKey('0123456789ABCDEF')
        chat.PacketPrepare(1)
        wire = send()
        check(wire, '\xC0\x5D\x64\x52')
        chat.PacketPrepare(2)
        chat.PacketAddS('twice')
        wire += send() + send()
        # Both directions have the same key, so the client can read its own bytes.
        for byte in wire:
            peer.sendall(byte)
            chat.ProcessServerCmd()
        until(lambda: len(calls) == 3, chat.ProcessServerCmd)
        check(taken(), [(1, ''), (2, 'twice'), (2, 'twice')])

        chat.SetCryptKey('0123456')
        check(send(), packet(2, 'twice'))
    )");
}

TEST_F(ImLinkTest, ANewLinkReplacesTheOldWhichThenHarmsNothing) {
    play(R"(
        old, chat = chat, Chat()
        check((taken(), peer.recv(1)), ([('error', '新CNet实例覆盖旧实例')], ''))
        old.ConnectAsync('127.0.0.1', port, 0, note('old'))
        old.PacketPrepare(1)
        check((old.PacketSend(), old.UnpackInt(4), old.Close()), (0, 0, None))
        del old

        chat.ConnectAsync('127.0.0.1', port, 0, note('new'))
        check(someCalls(), [('new', 1, 'connect success')])
        peer = accept()
        chat.handle = lambda command: calls.append(command) or chat.Close()
        peer.sendall(packet(1, '') + packet(2, ''))
        check((someCalls(), peer.recv(1)), ([1], ''))
    )");
}

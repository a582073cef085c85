#include "NetworkTest.h"
#include "network/ByteCipher.h"
#include "support/damage.h"

namespace {

/// A stream's bytes from its start, under the key that these tests' server hands out.
template <void (engine::ByteCipher::*Direction)(std::span<char>)>
PyObject* throughCipher(PyObject*, PyObject* text) {
    std::string bytes(PyString_AsString(text), PyString_Size(text));
    engine::ByteCipher cipher(engine::ByteCipher::parseKey("0123456789ABCDEF"));
    (cipher.*Direction)(bytes);
    return PyString_FromStringAndSize(bytes.data(), std::ssize(bytes));
}

class SpeechLinkTest : public NetworkTest {
protected:
    void SetUp() override {
        NetworkTest::SetUp();
        static PyMethodDef encipher{"encipher", throughCipher<&engine::ByteCipher::encipher>, METH_O, nullptr};
        static PyMethodDef decipher{"decipher", throughCipher<&engine::ByteCipher::decipher>, METH_O, nullptr};
        set("encipher", PyCFunction_New(&encipher, nullptr));
        set("decipher", PyCFunction_New(&decipher, nullptr));
        play(R"(
            from C_rtspeech import *
            welcome = struct.pack('>IHHH', 26, 1000, 0, 16) + '0123456789ABCDEF'
            def poll():
                result = RecvFromAMServer(7)
                if result[0]: calls.append(result)
            def reach(state):
                until(lambda: GetAMLoginState(7) == state, poll)
            def login():
                LoginAMServer(7, '127.0.0.1', port, 'u', 'pwd', 1, 2, 3, 'a\0')
                peer = accept()
                check(receive(peer, 32, poll), struct.pack('>IHHH1sH3siiiH2s', 32, 256, 1000, 1, 'u', 3, 'pwd', 1, 2, 3, 2, 'a\0'))
                return peer
            def message(code, data, claimed=None):
                return struct.pack('>IHH', len(data) + 8, code, claimed or len(data)) + data
        )");
    }
    void TearDown() override {
        run("LogoutAMServer(7)");
        NetworkTest::TearDown();
    }
};

}  // namespace

TEST_F(SpeechLinkTest, LogsInAndTalksHoweverTheBytesAreSplit) {
    play(R"(
        check((RecvFromAMServer(7), SendToAMServer(7, 1, 'x'), ClientSocketDetect(7)), ((-1100006, 0, '', 0), -1100001, -1))
        peer = login()
        check(SendToAMServer(7, 1, 'early'), -1100004)
        for byte in welcome + encipher(message(5, 'a\0b') + message(6, 'skipped', 99) + message(7, '')):
            peer.sendall(byte)
            time.sleep(0.001)
            poll()
        until(lambda: len(calls) == 2, poll)
        check(taken(), [(1, 5, 'a\0b', 3), (1, 7, '', 0)])

        large = 'x' * 8000000  # More than the socket takes at once.
        for code, data in (0x10009, large), (1, ''), (2, 'last'): check(SendToAMServer(7, code, data), 0)
        check(decipher(receive(peer, len(large) + 16, poll)), struct.pack('>IH', len(large) + 6, 9) + large + '\0\0\0\x0a\0\2last')
        check(ClientSocketDetect(7), 1)
        peer.close()
        until(lambda: ClientSocketDetect(7) == 0)
    )");
}

TEST_F(SpeechLinkTest, EveryBadAnswerEndsInItsState) {
    play(R"(
        for answer, state, result in [
            (struct.pack('>IHH', 8, 1000, 258), 12, -1100018),
            (struct.pack('>IHH', 8, 1000, 1), 9, -1100015),
            (struct.pack('>IHHH', 14, 1000, 0, 4) + '0123', 9, -1100015),
            (welcome[:20], 9, -1100015),
            (welcome + encipher(struct.pack('>IH', 65537, 1)), 8, -1100001),
        ]:
            peer = login()
            peer.sendall(answer)
            peer.close()
            reach(state)
            check(taken()[-1][0], result)

        listener.close()
        LoginAMServer(7, '127.0.0.1', port, 'u', 'p', 0, 0, 0, '')
        reach(8)
        LoginAMServer(7, unknownHost, port, 'u', 'p', 0, 0, 0, '')
        reach(-1000006)
        check(taken()[-1][0], -1100001)
        check((RecvFromAMServer('no number'), LoginAMServer()), ((-1, 0, '', 0), -1))
    )");
}

TEST_F(SpeechLinkTest, TheLiveVoiceEngineKeepsSettingsAndRefusesToStart) {
    play(R"(
        speech = CRealtimeSpeechEngine.GetInstance()
        speech.SetUsername('12')
        speech.SetChannelId(5)
        CRealtimeSpeechEngine.Destroy()
        assert CRealtimeSpeechEngine.GetInstance() is speech
        check((speech.GetChannelId(), speech.StartSpeech(), speech.StopSpeech(), speech.StopSpeech()), (5, -1, 1, -1))
        check((speech.SwitchSpeaker('x'), speech.SwitchSpeaker(1), speech.SetAudioServerList(3)), (-101, -1, -1))
        check(CRealtimeSpeechEngine().GetHeartBeatState(), None)
    )");
}

TEST_F(SpeechLinkTest, SurvivesAnyBytesOfTheServer) {
    play(R"(
        def hear(answer):
            peer = login()
            peer.sendall(answer[:26] + encipher(answer[26:]))
            peer.close()
            for _ in range(5): poll()
    )");
    using namespace std::string_literals;
    const std::string message = "\0\0\0\x0A\0\5\0\2hi"s;
    damage("\0\0\0\x1A\3\xE8\0\0\0\x10"s + "0123456789ABCDEF" + message + message, [&](const std::string& bytes) {
        set("answer", PyString_FromStringAndSize(bytes.data(), std::ssize(bytes)));
        return run("hear(answer); taken()");
    });
}

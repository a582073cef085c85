#include "NetworkTest.h"

#include <csignal>
#include <filesystem>

#include "base/Scheduler.h"
#include "support/sampleFile.h"
#include "support/tempFolder.h"

static PyObject* passFrame(PyObject*, PyObject*) {
    engine::Scheduler::getMain()->update(0.11f);
    Py_RETURN_NONE;
}

void NetworkTest::SetUp() {
    ScriptTest::SetUp();
    std::signal(SIGPIPE, SIG_IGN);  // The servers here write to clients that have hung up.
    static PyMethodDef frame{"frame", passFrame, METH_NOARGS, nullptr};
    set("frame", PyCFunction_New(&frame, nullptr));
    folder = tempFolder() + testing::UnitTest::GetInstance()->current_test_info()->name() + "/";
    std::filesystem::create_directories(folder);
    set("folder", PyString_FromString(folder.c_str()));
    ASSERT_TRUE(run(sampleFile("server/link.py")));
    play(R"(
        import os, select, socket, time
        import C_imnet, C_net, C_object, C_sys

        def until(condition, *work):
            end = time.time() + 30
            while not condition():
                assert time.time() < end, 'waited in vain; calls: %.500r' % calls
                time.sleep(0.001)
                for step in work + (frame,): step()

        def check(found, expected):
            assert found == expected, '%.500r is not %.500r' % (found, expected)

        calls = []
        def note(name):
            return lambda *values: calls.append((name,) + values)

        def taken():
            result, calls[:] = calls[:], []
            return result

        def listen():
            listener = socket.socket()
            listener.settimeout(30)
            listener.bind(('127.0.0.1', 0))
            listener.listen(8)
            return listener, listener.getsockname()[1]
        listener, port = listen()

        def accept():
            peer = listener.accept()[0]
            peer.settimeout(30)
            peer.setsockopt(socket.IPPROTO_TCP, socket.TCP_NODELAY, 1)
            return peer

        def receive(peer, count, *work):
            pieces = []
            def more():
                if select.select([peer], [], [], 0)[0]: pieces.append(peer.recv(count - sum(map(len, pieces))))
            until(lambda: sum(map(len, pieces)) == count, more, *work)
            return ''.join(pieces)

        # No name server is asked for what is no name.
        unknownHost = 'x' * 70 + '.invalid'
    )");
}

void NetworkTest::TearDown() {
    // Its functions hold the namespace, and that the sockets.
    PyDict_Clear(names.get());
    ScriptTest::TearDown();
}

void NetworkTest::play(const std::string& lines) {
    EXPECT_TRUE(run("if True:" + lines + "\n"));
}

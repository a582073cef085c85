// Frames into a script's handler beside bare calls of it, and a download beside plain libcurl; all over loopback. The
// times are those of the receiving thread.
#include <benchmark/benchmark.h>
#include <netinet/in.h>

#include <filesystem>
#include <thread>

#include "base/RefPtr.h"
#include "network/http/FileTransfer.h"
#include "network/link/CNetClient.h"
#include "script/PyOwned.h"
#include "script/interpreter.h"

using namespace engine;

namespace {

constexpr int frameCount = 100000;

/// Sends the same bytes to each who connects, once that one has said something.
struct Server {
    explicit Server(std::string bytes) {
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
        socklen_t size = sizeof(address);
        bind(listener.get(), reinterpret_cast<sockaddr*>(&address), size);
        listen(listener.get(), 1);
        getsockname(listener.get(), reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        thread = std::jthread([this, bytes = std::move(bytes)] {
            for (char request[1024]; const Descriptor peer = Descriptor(accept(listener.get(), nullptr, nullptr));) {
                recv(peer.get(), request, sizeof(request), 0);
                send(peer.get(), bytes.data(), bytes.size(), MSG_NOSIGNAL);
                recv(peer.get(), request, sizeof(request), 0);
            }
        });
    }
    ~Server() { shutdown(listener.get(), SHUT_RDWR); }

    Descriptor listener{socket(AF_INET, SOCK_STREAM, 0)};
    int port = 0;
    std::jthread thread;
};

ScriptCallback handler() {
    static PyObject* const method = [] {
        StartPython(0);
        PyRun_SimpleString(
            "class Client(object):\n  def OnServerCmd(self, command): return 2\nm = Client().OnServerCmd");
        return PyObject_GetAttrString(PyImport_AddModule("__main__"), "m");
    }();
    return ScriptCallback::keeping(method);
}

void bareCalls(benchmark::State& state) {
    const ScriptCallback callback = handler();
    for (auto _ : state) {
        for (int i = 0, answer; i < frameCount; ++i) callback.call(answer, "(i)", 7);
    }
}
BENCHMARK(bareCalls)->Unit(benchmark::kMillisecond);

/// The dearest way to say it: a code for each byte.
std::string asCodes(const std::string& body) {
    std::string bytes((body.size() * 11 + 7) / 8, '\0');
    for (size_t bit = 0; bit < body.size() * 11; ++bit)
        bytes[bit / 8] |= (body[bit / 11] >> (10 - bit % 11) & 1) << (7 - bit % 8);
    return bytes;
}

void frames(benchmark::State& state, bool secure) {
    const std::string text = "twenty bytes of text", body = secure ? asCodes(text) : text;
    std::string stream;
    for (int i = 0; i < frameCount; ++i) stream += static_cast<char>(body.size()) + body;
    // The beginning of a frame that never ends: when only it is left, all others are through.
    stream += "\x09x";
    if (secure) Keystream(1, Keystream::Direction::RECEIVE).ApplyKeystream(stream);
    const Server server(stream);
    for (auto _ : state) {
        const auto client = RefPtr<CNetClient>::adopt(new CNetClient);
        client->setCommandHandler(handler());
        if (secure) client->SetSeed(1);
        client->Connect("127.0.0.1", server.port);
        client->socket().Write("go");
        while (client->socket().received().bytes() != stream.substr(stream.size() - 1)) {
            client->ProcessServerCmd();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
    }
}
BENCHMARK_CAPTURE(frames, plain, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(frames, secure, true)->Unit(benchmark::kMillisecond);

void download(benchmark::State& state, bool ours) {
    constexpr size_t size = 256 << 20;
    const Server server("HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(size) + "\r\n\r\n" +
                        std::string(size, 'x'));
    const std::string url = "http://127.0.0.1:" + std::to_string(server.port),
                      folder = std::filesystem::temp_directory_path();
    const std::string name = "bench-" + std::to_string(getpid()), path = folder + "/" + name;
    for (auto _ : state) {
        if (ours) {
            network::FileTransfer::download({{.url = url}, folder, name}, network::FileTransfer::Start::ANEW,
                                            {[] { return false; }, [](int64_t, int64_t) {}});
        } else {
            FILE* file = std::fopen(path.c_str(), "wb");
            CURL* handle = curl_easy_init();
            curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
            curl_easy_setopt(handle, CURLOPT_WRITEDATA, file);
            curl_easy_perform(handle);
            curl_easy_cleanup(handle);
            std::fclose(file);
        }
        if (std::filesystem::file_size(path) != size) state.SkipWithError("the file isn't whole");
        std::filesystem::remove(path);
    }
}
BENCHMARK_CAPTURE(download, plain_libcurl, false)->Unit(benchmark::kMillisecond)->Iterations(4);
BENCHMARK_CAPTURE(download, ours, true)->Unit(benchmark::kMillisecond)->Iterations(4);

}  // namespace

#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "network/Descriptor.h"

/// A web server on the loopback address, with a thread for each request.
///
///     HttpServer server([](const HttpServer::Request& request) { return HttpServer::Reply{.body = "hello"}; });
///     fetch(server.url("/greeting"));
///     EXPECT_EQ(server.requests()[0].path, "/greeting");
class HttpServer {
public:
    struct Request {
        std::string method, path, head, body;
        /// Empty when there is none.
        std::string header(const std::string& name) const;
    };
    struct Reply {
        int status = 200;
        std::string body = {};
        /// Whole lines; "Content-Length" is added.
        std::vector<std::string> headers = {};
        /// The connection closes after this much of the body...
        size_t cutAfter = std::string::npos;
        /// ...or, with this, stays silent until the client or the server ends.
        bool hangs = false;
    };
    /// Called on the server's threads, one call at a time.
    using Handler = std::function<Reply(const Request&)>;

    explicit HttpServer(Handler handler);
    ~HttpServer();

    int port() const { return _port; }
    std::string url(const std::string& path = "") const { return "http://127.0.0.1:" + std::to_string(_port) + path; }
    /// All so far, in the order in which they came.
    std::vector<Request> requests() const;

private:
    void listen();
    void serve(const engine::Descriptor& peer);
    bool waitUntilReadable(const engine::Descriptor& socket) const;
    bool receiveMore(const engine::Descriptor& peer, std::string& bytes) const;

    Handler _handler;
    engine::Descriptor _listener;
    int _port = 0;
    std::atomic<bool> _ending = false;
    mutable std::mutex _mutex;
    std::vector<Request> _requests;
    std::jthread _thread;
};

#include "support/HttpServer.h"

#include <netinet/in.h>
#include <poll.h>

#include <cstdlib>
#include <stdexcept>

using engine::Descriptor;

std::string HttpServer::Request::header(const std::string& name) const {
    const size_t line = head.find("\r\n" + name + ": ");
    if (line == head.npos) return "";
    const size_t value = line + name.size() + 4;
    return head.substr(value, head.find('\r', value) - value);
}

HttpServer::HttpServer(Handler handler)
    : _handler(std::move(handler)), _listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    auto* general = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof(address);
    if (bind(_listener.get(), general, size) || ::listen(_listener.get(), 64) ||
        getsockname(_listener.get(), general, &size)) {
        throw std::runtime_error("the test's web server can't listen");
    }
    _port = ntohs(address.sin_port);
    _thread = std::jthread([this] { listen(); });
}

HttpServer::~HttpServer() {
    _ending = true;
}

std::vector<HttpServer::Request> HttpServer::requests() const {
    const std::lock_guard lock(_mutex);
    return _requests;
}

bool HttpServer::waitUntilReadable(const Descriptor& socket) const {
    for (pollfd watched{socket.get(), POLLIN, 0}; !_ending;) {
        if (poll(&watched, 1, 10) > 0) return true;
    }
    return false;
}

bool HttpServer::receiveMore(const Descriptor& peer, std::string& bytes) const {
    char piece[16384];
    const ssize_t size = waitUntilReadable(peer) ? recv(peer.get(), piece, sizeof(piece), 0) : 0;
    if (size > 0) bytes.append(piece, size);
    return size > 0;
}

void HttpServer::listen() {
    std::vector<std::jthread> servers;
    while (waitUntilReadable(_listener)) {
        servers.emplace_back(
            [this, peer = Descriptor(accept4(_listener.get(), nullptr, nullptr, SOCK_CLOEXEC))] { serve(peer); });
    }
}

static void sendAll(const Descriptor& peer, std::string_view bytes) {
    for (ssize_t sent; !bytes.empty() && (sent = send(peer.get(), bytes.data(), bytes.size(), MSG_NOSIGNAL)) > 0;) {
        bytes.remove_prefix(sent);
    }
}

void HttpServer::serve(const Descriptor& peer) {
    Request request;
    std::string& head = request.head;
    while (head.find("\r\n\r\n") == head.npos) {
        if (!receiveMore(peer, head)) return;
    }
    request.body = head.substr(head.find("\r\n\r\n") + 4);
    head.resize(head.size() - request.body.size());
    request.method = head.substr(0, head.find(' '));
    request.path = head.substr(request.method.size() + 1, head.find(" HTTP/") - request.method.size() - 1);
    while (request.body.size() < std::strtoul(request.header("Content-Length").c_str(), nullptr, 10)) {
        if (!receiveMore(peer, request.body)) return;
    }

    std::unique_lock lock(_mutex);
    _requests.push_back(request);
    const Reply reply = _handler(request);
    lock.unlock();

    std::string lines = "HTTP/1.1 " + std::to_string(reply.status) + " Status\r\nConnection: close\r\n";
    for (const std::string& line : reply.headers) lines += line + "\r\n";
    sendAll(peer, lines + "Content-Length: " + std::to_string(reply.body.size()) + "\r\n\r\n");
    sendAll(peer, std::string_view(reply.body).substr(0, reply.cutAfter));
    if (reply.hangs) waitUntilReadable(peer);
    shutdown(peer.get(), SHUT_RDWR);
}

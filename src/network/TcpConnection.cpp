#include "network/TcpConnection.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/ioctl.h>

#include <cerrno>

namespace engine {

TcpConnection::Progress TcpConnection::open(const std::string& host, int port, std::chrono::seconds timeOut) {
    close();
    _failure = {};
    _deadline = timeOut.count() > 0 ? std::optional(std::chrono::steady_clock::now() + timeOut) : std::nullopt;
    _lookUp = HostAddresses::findSoon(host, port, SOCK_STREAM);
    return askResolver();
}

void TcpConnection::close() {
    _socket = {};
    _lookUp = {};
    _untried.clear();
}

TcpConnection::Progress TcpConnection::askResolver() {
    if (_lookUp.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return Progress::PENDING;
    HostAddresses found = _lookUp.get();
    _failure.message = std::move(found.error);
    _untried = std::move(found.all);
    return tryNextAddress();
}

TcpConnection::Progress TcpConnection::tryNextAddress() {
    Progress progress = Progress::FAILED;
    while (progress == Progress::FAILED && !_untried.empty()) {
        progress = connect(_untried.front());
        _untried.erase(_untried.begin());
    }
    return progress;
}

TcpConnection::Progress TcpConnection::connect(const SocketAddress& address) {
    _isIPv6 = address.family() == AF_INET6;
    _socket = Descriptor(socket(address.family(), SOCK_STREAM | SOCK_CLOEXEC, 0));
    if (!_socket) return fail(Step::CREATE, errno);
    int on = 1;
    if (ioctl(_socket.get(), FIONBIO, &on) != 0) return fail(Step::NON_BLOCKING, errno);
    if (setsockopt(_socket.get(), SOL_SOCKET, SO_KEEPALIVE, &on, sizeof(on)) != 0) return fail(Step::KEEP_ALIVE, errno);
    if (setsockopt(_socket.get(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof(on)) != 0) return fail(Step::NO_DELAY, errno);
    if (::connect(_socket.get(), address.get(), address.size) == 0) return Progress::CONNECTED;
    return errno == EINPROGRESS || errno == EINTR ? Progress::PENDING : fail(Step::CONNECT, errno);
}

TcpConnection::Progress TcpConnection::poll() {
    // The clock last: after a long frame the connection may have stood for a while.
    const Progress progress = _lookUp.valid() ? askResolver() : askSocket();
    const bool isLate = _deadline && std::chrono::steady_clock::now() > *_deadline;
    return progress == Progress::PENDING && isLate ? fail(Step::TIME_OUT, ETIMEDOUT) : progress;
}

TcpConnection::Progress TcpConnection::askSocket() {
    pollfd watched{_socket.get(), POLLOUT, 0};
    const int ready = ::poll(&watched, 1, 0);
    if (ready < 0 && errno != EINTR) return fail(Step::POLL, errno);
    if (ready <= 0) return Progress::PENDING;

    // A refused connection is writable too.
    int error = 0;
    socklen_t size = sizeof(error);
    if (getsockopt(_socket.get(), SOL_SOCKET, SO_ERROR, &error, &size) != 0) return fail(Step::ASK_OUTCOME, errno);
    if (error == 0) return Progress::CONNECTED;
    fail(Step::HANDSHAKE, error);
    return tryNextAddress();
}

TcpConnection::Progress TcpConnection::fail(Step step, int error) {
    _failure = {step, error};
    _socket = {};
    _lookUp = {};
    return Progress::FAILED;
}

static TcpConnection::Moved outcomeOf(ssize_t count) {
    if (count > 0) return {.bytes = static_cast<size_t>(count)};
    if (count < 0 && (errno == EAGAIN || errno == EINTR)) return {};
    return {.broken = true, .error = count < 0 ? errno : 0};
}

TcpConnection::Moved TcpConnection::send(std::string_view bytes) {
    return bytes.empty() ? Moved{} : outcomeOf(::send(_socket.get(), bytes.data(), bytes.size(), MSG_NOSIGNAL));
}

TcpConnection::Moved TcpConnection::receive(std::span<char> room) {
    return room.empty() ? Moved{} : outcomeOf(recv(_socket.get(), room.data(), room.size(), 0));
}

TcpConnection::Moved TcpConnection::peek() const {
    char byte;
    return outcomeOf(recv(_socket.get(), &byte, 1, MSG_PEEK));
}

}  // namespace engine

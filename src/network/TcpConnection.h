#pragma once

#include <chrono>
#include <future>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "network/Descriptor.h"
#include "network/HostAddresses.h"

namespace engine {

/// A TCP connection that waits neither for its peer nor for the resolver, with keep-alive and without the send delay.
/// It tries each address of a host in turn, and leaves the log to its owner.
class TcpConnection {
public:
    enum class Progress { CONNECTED, PENDING, FAILED };
    enum class Step {
        RESOLVE,
        CREATE,
        NON_BLOCKING,
        KEEP_ALIVE,
        NO_DELAY,
        CONNECT,
        POLL,
        ASK_OUTCOME,
        HANDSHAKE,
        TIME_OUT
    };
    /// Where the last address failed, with errno; for RESOLVE with the resolver's message.
    struct Failure {
        Step step = Step::RESOLVE;
        int error = 0;
        std::string message = {};
    };
    /// No bytes and not broken: try again later. Broken with error 0: the peer has closed.
    struct Moved {
        size_t bytes = 0;
        bool broken = false;
        int error = 0;
    };

    /// The time-out covers all of it; 0 is none.
    Progress open(const std::string& host, int port, std::chrono::seconds timeOut);
    /// While it is pending.
    Progress poll();
    const Failure& failure() const { return _failure; }
    void close();
    // For the log.
    int descriptor() const { return _socket.get(); }
    bool isIPv6() const { return _isIPv6; }

    Moved send(std::string_view bytes);
    Moved receive(std::span<char> room);
    /// What receiving one byte would give; the byte stays.
    Moved peek() const;

private:
    Progress askResolver();
    Progress askSocket();
    Progress tryNextAddress();
    Progress connect(const SocketAddress& address);
    Progress fail(Step step, int error);

    Descriptor _socket;
    std::future<HostAddresses> _lookUp;  // Valid while the addresses are awaited.
    std::vector<SocketAddress> _untried;
    std::optional<std::chrono::steady_clock::time_point> _deadline;
    bool _isIPv6 = false;
    Failure _failure;
};

}  // namespace engine

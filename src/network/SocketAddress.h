#pragma once

#include <sys/socket.h>

#include <string>
#include <vector>

namespace engine {

/// An IPv4 or IPv6 address with its port.
struct SocketAddress {
    sockaddr_storage storage{};
    socklen_t size = sizeof(storage);

    /// In the resolver's order; none, and the resolver's message in `error`, for an unknown name. It waits for the
    /// resolver, on any thread. `type` is SOCK_STREAM or SOCK_DGRAM.
    static std::vector<SocketAddress> resolve(const std::string& host, int port, int type, std::string& error);

    int family() const { return storage.ss_family; }
    sockaddr* get() { return reinterpret_cast<sockaddr*>(&storage); }
    const sockaddr* get() const { return reinterpret_cast<const sockaddr*>(&storage); }
    /// In numbers, without the port.
    std::string text() const;
    bool operator==(const SocketAddress& other) const;
};

}  // namespace engine

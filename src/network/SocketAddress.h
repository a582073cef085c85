#pragma once

#include <sys/socket.h>

#include <string>

namespace engine {

/// An IPv4 or IPv6 address with its port.
struct SocketAddress {
    sockaddr_storage storage{};
    socklen_t size = sizeof(storage);

    int family() const { return storage.ss_family; }
    sockaddr* get() { return reinterpret_cast<sockaddr*>(&storage); }
    const sockaddr* get() const { return reinterpret_cast<const sockaddr*>(&storage); }
    /// In numbers, without the port.
    std::string text() const;
    bool operator==(const SocketAddress& other) const;
};

}  // namespace engine

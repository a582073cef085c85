#pragma once

#include <future>
#include <string>
#include <vector>

#include "network/SocketAddress.h"

namespace engine {

/// What the resolver knows of a host.
struct HostAddresses {
    /// In the resolver's order.
    std::vector<SocketAddress> all;
    /// The resolver's message when there are none.
    std::string error;

    /// Waits for the resolver, on any thread. `type` is SOCK_STREAM or SOCK_DGRAM.
    static HostAddresses find(const std::string& host, int port, int type);
    /// The same without waiting, not even for an answer that nobody wants any more. An address in numbers is there at
    /// once; for a name a thread waits.
    static std::future<HostAddresses> findSoon(const std::string& host, int port, int type);
};

}  // namespace engine

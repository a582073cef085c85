#include "network/SocketAddress.h"

#include <netdb.h>

#include <cstring>

namespace engine {

std::vector<SocketAddress> SocketAddress::resolve(const std::string& host, int port, int type, std::string& error) {
    addrinfo wanted{};
    wanted.ai_socktype = type;
    addrinfo* first = nullptr;
    if (const int failure = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &first)) {
        error = gai_strerror(failure);
        return {};
    }
    std::vector<SocketAddress> addresses;
    for (const addrinfo* found = first; found; found = found->ai_next) {
        SocketAddress& address = addresses.emplace_back();
        address.size = found->ai_addrlen;
        std::memcpy(&address.storage, found->ai_addr, found->ai_addrlen);
    }
    freeaddrinfo(first);
    return addresses;
}

std::string SocketAddress::text() const {
    char numbers[NI_MAXHOST];
    return getnameinfo(get(), size, numbers, sizeof(numbers), nullptr, 0, NI_NUMERICHOST) == 0 ? numbers : "";
}

bool SocketAddress::operator==(const SocketAddress& other) const {
    return size == other.size && std::memcmp(&storage, &other.storage, size) == 0;
}

}  // namespace engine

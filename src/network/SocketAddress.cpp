#include "network/SocketAddress.h"

#include <netdb.h>

#include <cstring>

namespace engine {

std::string SocketAddress::text() const {
    char numbers[NI_MAXHOST];
    return getnameinfo(get(), size, numbers, sizeof(numbers), nullptr, 0, NI_NUMERICHOST) == 0 ? numbers : "";
}

bool SocketAddress::operator==(const SocketAddress& other) const {
    return size == other.size && std::memcmp(&storage, &other.storage, size) == 0;
}

}  // namespace engine

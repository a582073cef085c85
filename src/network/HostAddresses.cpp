#include "network/HostAddresses.h"

#include <netdb.h>

#include <cstring>
#include <thread>

namespace engine {

static HostAddresses askResolver(const std::string& host, int port, int type, int flags) {
    addrinfo wanted{};
    wanted.ai_socktype = type;
    wanted.ai_flags = flags;
    addrinfo* first = nullptr;
    if (const int failure = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &first)) {
        return {{}, gai_strerror(failure)};
    }
    HostAddresses found;
    for (const addrinfo* entry = first; entry; entry = entry->ai_next) {
        SocketAddress& address = found.all.emplace_back();
        address.size = entry->ai_addrlen;
        std::memcpy(&address.storage, entry->ai_addr, entry->ai_addrlen);
    }
    freeaddrinfo(first);
    return found;
}

HostAddresses HostAddresses::find(const std::string& host, int port, int type) {
    return askResolver(host, port, type, 0);
}

std::future<HostAddresses> HostAddresses::findSoon(const std::string& host, int port, int type) {
    std::packaged_task<HostAddresses()> task([=] { return find(host, port, type); });
    std::future<HostAddresses> answer = task.get_future();
    if (askResolver(host, port, type, AI_NUMERICHOST).all.empty()) {
        std::thread(std::move(task)).detach();
    } else {
        task();
    }
    return answer;
}

}  // namespace engine

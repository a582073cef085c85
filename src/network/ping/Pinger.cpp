#include "network/ping/Pinger.h"

#include <poll.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>

#include "base/log.h"
#include "network/whenScriptsEnd.h"

namespace engine {

using namespace std::chrono_literals;
using Clock = PingTask::Clock;

static constexpr int defaultPort = 60131;
static constexpr size_t longestHost = 64, mostTasks = 129;

Pinger& Pinger::getInstance() {
    static Pinger* const pinger = [] {
        whenScriptsEnd([] { getInstance().ShutdownPing(); });
        return new Pinger;
    }();
    return *pinger;
}

Pinger::Code Pinger::StartPing(const std::string& hosts, const PingTask::Plan& plan, bool includeIPv6) {
    constexpr const char* separators = ",;\n";
    size_t start = hosts.find_first_not_of(separators);
    if (start == hosts.npos) return BAD_HOST;
    if (plan.count < 1 || plan.interval < 0ms || plan.timeOut < 0ms) return BAD_PLAN;
    if (const Code code = openSockets()) return code;
    while (start != hosts.npos) {
        const size_t end = hosts.find_first_of(separators, start);
        if (const Code code = startOne(hosts.substr(start, end - start), plan, includeIPv6 ? '-' : ':')) return code;
        start = hosts.find_first_not_of(separators, end);
    }
    return STARTED;
}

Pinger::Code Pinger::startOne(const std::string& entry, const PingTask::Plan& plan, char portSeparator) {
    const std::string host = entry.substr(0, entry.rfind(portSeparator));
    const int port = entry.size() > host.size() + 1 ? std::atoi(&entry[host.size() + 1]) : defaultPort;
    if (host.empty() || host.size() > longestHost) return BAD_HOST;

    return add({host, HostAddresses::findSoon(host, port, SOCK_DGRAM), plan});
}

/// A machine may have only one of the two families.
Pinger::Code Pinger::openSockets() {
    const Code ofIPv4 = openSocket(AF_INET), ofIPv6 = openSocket(AF_INET6);
    return ofIPv6 == STARTED ? STARTED : ofIPv4;
}

Pinger::Code Pinger::openSocket(int family) {
    if (socketOf(family)) return STARTED;
    Descriptor opened(socket(family, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    if (!opened) {
        const int error = errno;
        if (error != EAFNOSUPPORT) logError("ping IPv%d socket errorCode:%d", family == AF_INET6 ? 6 : 4, error);
        return error == EACCES ? SOCKET_REFUSED : NO_SOCKET;
    }
    const std::lock_guard lock(_mutex);
    socketOf(family) = std::move(opened);
    return STARTED;
}

Pinger::Code Pinger::add(PingTask task) {
    const std::lock_guard lock(_mutex);
    std::erase_if(_tasks, [&](const PingTask& older) { return older.host() == task.host(); });
    if (_tasks.size() >= mostTasks) return TOO_MANY;
    findAddress(task);
    _tasks.push_back(std::move(task));
    _lastActivity = Clock::now();
    if (!_thread.joinable()) _thread = std::jthread([this](const std::stop_token& stop) { work(stop); });
    return STARTED;
}

void Pinger::findAddress(PingTask& task) {
    const std::optional<HostAddresses> found = task.takeFoundAddresses();
    if (!found) return;
    const auto usable =
        std::ranges::find_if(found->all, [this](const SocketAddress& one) { return bool(socketOf(one.family())); });
    if (usable == found->all.end()) {
        log("ERROR: ping(get IP addr): %s", found->all.empty() ? found->error.c_str() : "no socket for its address");
        return task.giveUp();
    }
    task.setAddress(*usable);
    std::erase_if(_results, [&](const Result& older) { return older.address == task.address(); });
}

std::string Pinger::GetPingResult() {
    std::unique_lock lock(_mutex);
    if (!_tasks.empty()) _lastActivity = Clock::now();
    if (!_results.empty()) {
        std::string text = std::move(_results.front().text);
        _results.pop_front();
        return text;
    }
    if (!_tasks.empty()) return "";
    lock.unlock();
    if (Clock::now() - _lastActivity > 2s) ShutdownPing();
    return "DONE";
}

void Pinger::ShutdownPing() {
    _thread = {};
    _tasks.clear();
    _results.clear();
    for (Descriptor& socket : _sockets) socket = {};
}

// --- The thread ---

void Pinger::work(const std::stop_token& stop) {
    while (!stop.stop_requested()) {
        std::unique_lock lock(_mutex);
        for (const Descriptor& socket : _sockets) receive(socket);
        for (PingTask& task : _tasks) findAddress(task);
        finishTasks();
        for (PingTask& task : _tasks) send(task);

        // A reply ends the wait, so that the wait isn't measured with it.
        pollfd watched[] = {{_sockets[0].get(), POLLIN, 0}, {_sockets[1].get(), POLLIN, 0}};
        const int milliseconds = _tasks.empty() ? 10 : 1;
        lock.unlock();
        poll(watched, std::size(watched), milliseconds);
    }
}

void Pinger::receive(const Descriptor& socket) {
    if (!socket) return;
    char datagram[1024];
    SocketAddress sender;
    const ssize_t size = recvfrom(socket.get(), datagram, sizeof(datagram), 0, sender.get(), &sender.size);
    if (size < 0) return;
    for (PingTask& task : _tasks) {
        if (task.address() == sender) task.takeReply({datagram, static_cast<size_t>(size)}, Clock::now());
    }
}

void Pinger::send(PingTask& task) {
    if (!task.isDue(Clock::now())) return;
    const std::string packet = task.nextPacket(Clock::now());
    const SocketAddress& to = *task.address();
    for (int retries = 0;
         sendto(socketOf(to.family()).get(), packet.data(), packet.size(), 0, to.get(), to.size) < 0;) {
        if (errno != EAGAIN) {
            logError("ERROR:Ping sendto errorCode:%d", errno);
            return task.giveUp();
        }
        if (++retries > 6) {
            logError("ERROR:Ping sendto try failed!");
            return task.giveUp();
        }
    }
}

void Pinger::finishTasks() {
    std::erase_if(_tasks, [this, now = Clock::now()](const PingTask& task) {
        if (!task.isDone(now)) return false;
        _results.push_back({task.address(), task.result()});
        return true;
    });
}

}  // namespace engine

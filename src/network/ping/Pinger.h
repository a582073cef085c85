#pragma once

#include <deque>
#include <mutex>
#include <thread>

#include "network/Descriptor.h"
#include "network/ping/PingTask.h"

namespace engine {

/// Measures how fast servers echo small datagrams. Its thread runs from the first ping until the scripts have found
/// nothing under way for two seconds.
class Pinger {
public:
    /// What StartPing answers.
    enum Code {
        STARTED = 0,
        SOCKET_REFUSED = -2,
        BAD_HOST = -3,
        TOO_MANY = -7,
        NO_SOCKET = -10,
        BAD_PLAN = -12,
    };

    static Pinger& getInstance();

    /// Hosts are parted by commas, semicolons or line ends. A port follows a colon or, with `includeIPv6`, a minus.
    /// The first entry that fails ends the call; those before it are pinged.
    Code StartPing(const std::string& hosts, const PingTask::Plan& plan, bool includeIPv6);
    /// The next result; else an empty text while pings are under way, and "DONE" after them.
    std::string GetPingResult();
    void ShutdownPing();

private:
    struct Result {
        std::optional<SocketAddress> address;
        std::string text;
    };

    Code startOne(const std::string& entry, const PingTask::Plan& plan, char portSeparator);
    Code openSockets();
    Code openSocket(int family);
    Code add(PingTask task);
    void findAddress(PingTask& task);
    Descriptor& socketOf(int family) { return _sockets[family == AF_INET6]; }

    void work(const std::stop_token& stop);
    void receive(const Descriptor& socket);
    void send(PingTask& task);
    void finishTasks();

    std::mutex _mutex;  // For the three below.
    std::vector<PingTask> _tasks;
    std::deque<Result> _results;
    Descriptor _sockets[2];  // IPv4, IPv6; closed only while no thread runs.

    PingTask::Clock::time_point _lastActivity;
    std::jthread _thread;
};

}  // namespace engine

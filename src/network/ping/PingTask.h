#pragma once

#include <chrono>
#include <string>
#include <string_view>
#include <vector>

#include "network/SocketAddress.h"

namespace engine {

/// The pings to one host: when the next is due, which were answered, and how fast.
class PingTask {
public:
    using Clock = std::chrono::steady_clock;
    struct Plan {
        int count;
        std::chrono::milliseconds interval;
        std::chrono::milliseconds timeOut;  ///< From the first packet on.
    };

    PingTask(std::string host, const SocketAddress& address, const Plan& plan);

    const std::string& host() const { return _host; }
    const SocketAddress& address() const { return _address; }

    bool isDue(Clock::time_point now) const;
    /// Counts as sent.
    std::string nextPacket(Clock::time_point now);
    void takeReply(std::string_view datagram, Clock::time_point now);
    void giveUp() { _givenUp = true; }
    bool isDone(Clock::time_point now) const;
    /// "host,average milliseconds,replies".
    std::string result() const;

private:
    struct Sent {
        Clock::time_point time;
        uint16_t id;
        bool answered = false;
    };

    std::string _host;
    SocketAddress _address;
    Plan _plan;
    uint16_t _lastId;
    std::vector<Sent> _sent;
    int _replies = 0;
    Clock::duration _totalReplyTime{};
    bool _givenUp = false;
};

}  // namespace engine

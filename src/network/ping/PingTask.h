#pragma once

#include <chrono>
#include <future>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "network/HostAddresses.h"

namespace engine {

/// The pings to one host: where it is, when the next is due, which were answered, and how fast.
class PingTask {
public:
    using Clock = std::chrono::steady_clock;
    struct Plan {
        int count;
        std::chrono::milliseconds interval;
        std::chrono::milliseconds timeOut;  ///< For the look-up, and again from the first packet on.
    };

    PingTask(std::string host, std::future<HostAddresses> lookUp, const Plan& plan);

    const std::string& host() const { return _host; }
    /// Once, when the resolver has answered.
    std::optional<HostAddresses> takeFoundAddresses();
    /// No packet is due before that.
    void setAddress(const SocketAddress& address) { _address = address; }
    const std::optional<SocketAddress>& address() const { return _address; }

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
    std::future<HostAddresses> _lookUp;
    std::optional<SocketAddress> _address;
    Plan _plan;
    Clock::time_point _start = Clock::now();
    uint16_t _lastId;
    std::vector<Sent> _sent;
    int _replies = 0;
    Clock::duration _totalReplyTime{};
    bool _givenUp = false;
};

}  // namespace engine

#include "network/ping/PingTask.h"

#include <algorithm>
#include <random>

#include "network/ping/pingPackets.h"

namespace engine {

PingTask::PingTask(std::string host, std::future<HostAddresses> lookUp, const Plan& plan)
    : _host(std::move(host)), _lookUp(std::move(lookUp)), _plan(plan), _lastId(std::random_device()() % 1001) {}

std::optional<HostAddresses> PingTask::takeFoundAddresses() {
    if (!_lookUp.valid() || _lookUp.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return {};
    return _lookUp.get();
}

bool PingTask::isDue(Clock::time_point now) const {
    return _address && std::ssize(_sent) < _plan.count && (_sent.empty() || now - _sent.back().time >= _plan.interval);
}

std::string PingTask::nextPacket(Clock::time_point now) {
    _sent.push_back({now, ++_lastId});
    return {static_cast<char>(_lastId), static_cast<char>(_lastId >> 8), '\0', '\0'};
}

void PingTask::takeReply(std::string_view datagram, Clock::time_point now) {
    uint16_t id;
    if (!readPingId(id, datagram.data(), static_cast<int>(datagram.size()))) return;
    const auto asked = std::ranges::find_if(_sent, [id](const Sent& sent) { return sent.id == id && !sent.answered; });
    if (asked == _sent.end()) return;
    asked->answered = true;
    ++_replies;
    _totalReplyTime += now - asked->time;
}

bool PingTask::isDone(Clock::time_point now) const {
    return _givenUp || _replies >= _plan.count || now - (_sent.empty() ? _start : _sent.front().time) > _plan.timeOut;
}

std::string PingTask::result() const {
    const int64_t total = std::chrono::duration_cast<std::chrono::milliseconds>(_totalReplyTime).count();
    const int64_t average = _replies > 0 ? std::max<int64_t>(total / _replies, 1) : 0;
    return _host + "," + std::to_string(average) + "," + std::to_string(_replies);
}

}  // namespace engine

#include "actions/TintTo.h"

#include <algorithm>

#include "scene/Node.h"

namespace engine {

static float channelAt(uint8_t from, int delta, float time) {
    return static_cast<float>(from) + static_cast<float>(delta) * time;
}

void TintTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    if (target) _from = target->getColor();
}

void TintTo::update(float time) {
    if (!_target) return;
    // An ease may lead beyond either end.
    const auto channel = [time](uint8_t from, uint8_t to) {
        return static_cast<uint8_t>(std::clamp<float>(channelAt(from, to - from, time), 0, 255));
    };
    _target->setColor({channel(_from.r, _to.r), channel(_from.g, _to.g), channel(_from.b, _to.b)});
}

void TintBy::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    if (target) _from = target->getColor();
}

void TintBy::update(float time) {
    if (!_target) return;
    // Cut to eight bits: a channel that leaves its range wraps.
    const auto channel = [time](uint8_t from, int delta) {
        return static_cast<uint8_t>(static_cast<int>(channelAt(from, delta, time)));
    };
    _target->setColor({channel(_from.r, _red), channel(_from.g, _green), channel(_from.b, _blue)});
}

}  // namespace engine

#include "actions/TintTo.h"

#include "scene/Node.h"

namespace engine {

/// Cut to eight bits: a channel that leaves its range wraps.
static uint8_t channel(uint8_t from, int delta, float time) {
    return static_cast<uint8_t>(static_cast<int>(static_cast<float>(from) + static_cast<float>(delta) * time));
}

void TintTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    if (target) _from = target->getColor();
}

void TintTo::update(float time) {
    if (!_target) return;
    _target->setColor({channel(_from.r, _to.r - _from.r, time), channel(_from.g, _to.g - _from.g, time),
                       channel(_from.b, _to.b - _from.b, time)});
}

void TintBy::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    if (target) _from = target->getColor();
}

void TintBy::update(float time) {
    if (!_target) return;
    _target->setColor({channel(_from.r, _red, time), channel(_from.g, _green, time), channel(_from.b, _blue, time)});
}

}  // namespace engine

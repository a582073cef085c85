#include "animation/actions/hslActions.h"

#include <algorithm>

#include "animation/nodes/PartPicture.h"
#include "sprites/effects/ShaderSprite.h"
#include "sprites/effects/StretchySprite.h"

namespace engine::extension {

/// The sprite that draws the target's picture, if that can be shifted.
static ShaderSprite* shiftedSprite(Node* target) {
    const auto* stretchy = dynamic_cast<StretchySprite<ShaderSprite>*>(target);
    return stretchy ? stretchy->getInnerSprite() : dynamic_cast<ShaderSprite*>(target);
}

HSL HSLChange::currentOf(Node* target) {
    const ShaderSprite* sprite = shiftedSprite(target);
    HSL values = {};
    return sprite && sprite->getHSL(values[0], values[1], values[2]) ? values : HSL{};
}

void HSLChange::apply(Node* target, bool enabled, const HSL& values) const {
    ShaderSprite* sprite = shiftedSprite(target);
    if (!sprite) return;
    const bool needsPicture = _needTexture || sprite != target;
    if (!needsPicture || hasPicture(*sprite)) sprite->setHSL(enabled, values[0], values[1], values[2]);
}

HSLBy::HSLBy(const HSL& values, float duration) : ActionInterval(duration), _values(values) {
    // All that a sprite keeps of them; and so no sum or difference overflows.
    for (int& value : _values) value = std::clamp<int>(value, -INT16_MAX, INT16_MAX);
}

void HSLBy::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _start = currentOf(target);
    _delta = _values;
}

void HSLBy::update(float time) {
    HSL now;
    for (size_t i = 0; i < now.size(); ++i) {
        now[i] = static_cast<int>(static_cast<float>(_start[i]) + static_cast<float>(_delta[i]) * time);
    }
    apply(_target, true, now);
}

void HSLTo::startWithTarget(Node* target) {
    HSLBy::startWithTarget(target);
    for (size_t i = 0; i < _delta.size(); ++i) _delta[i] -= _start[i];
}

}  // namespace engine::extension

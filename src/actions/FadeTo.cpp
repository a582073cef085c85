#include "actions/FadeTo.h"

#include <algorithm>

#include "scene/Node.h"

namespace engine {

void FadeTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    if (target) _from = target->getOpacity();
}

void FadeTo::update(float time) {
    if (!_target) return;
    // An ease may lead beyond either end.
    _target->setOpacity(static_cast<uint8_t>(std::clamp<float>(_from + (_to - _from) * time, 0, 255)));
}

/// The reverse of a fade holds the fade, since it asks it for its start.
template <typename Reverse, typename Fade>
static FadeTo* reverseOf(const Fade* fade, float duration) {
    Reverse* reverse = Reverse::create(duration);
    reverse->setReverseAction(const_cast<Fade*>(fade));
    return reverse;
}

FadeTo* FadeIn::reverse() const {
    return reverseOf<FadeOut>(this, _duration);
}
void FadeIn::startWithTarget(Node* target) {
    _to = _reversed ? _reversed->getFromOpacity() : 255;
    FadeTo::startWithTarget(target);
}

FadeTo* FadeOut::reverse() const {
    return reverseOf<FadeIn>(this, _duration);
}
void FadeOut::startWithTarget(Node* target) {
    _to = _reversed ? _reversed->getFromOpacity() : 0;
    FadeTo::startWithTarget(target);
}

}  // namespace engine

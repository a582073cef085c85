#include "animation/actions/RelativeAction.h"

#include "animation/nodes/Follower.h"

namespace engine::extension {

void RelativeAction::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    const auto* follower = dynamic_cast<FollowerBase*>(target);
    _ownValues = follower ? &follower->getOwnValues() : nullptr;
    _inner.startWithTarget(follower ? &follower->getOwnValues() : target);
}

void RelativeAction::stop() {
    _inner.stop();
    ActionInterval::stop();
}

void RelativeAction::update(float time) {
    _inner.update(time);
    if (!_target || !_ownValues) return;
    switch (_property) {
        case POSITION:
            return _target->setPosition(_ownValues->getPosition());
        case SCALE:
            return _target->setScale(_ownValues->getScaleX(), _ownValues->getScaleY());
        case ROTATION:
            return _target->setRotation(_ownValues->getRotation());
        case OPACITY:
            return _target->setOpacity(_ownValues->getOpacity());
        case COLOR:
            return _target->setColor(_ownValues->getColor());
    }
}

}  // namespace engine::extension

#include "scene/Action.h"

#include "scene/Node.h"

namespace engine {

std::string Action::description() const {
    return "<Action | Tag = " + std::to_string(_tag);
}

void Action::holdTarget() {
    _heldTarget = _target;
}

bool Action::isTargetHeld() const {
    return _heldTarget && _heldTarget == _originalTarget;
}

}  // namespace engine

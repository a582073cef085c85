#pragma once

#include <utility>

#include "base/autoreleased.h"
#include "scene/Action.h"

namespace engine {

/// An action with an end. The duration is in seconds.
class FiniteTimeAction : public Action {
public:
    float getDuration() const { return _duration; }
    void setDuration(float duration) { _duration = duration; }

    // Both are new actions that aren't started. Null when the action, or a part of it, has none.
    FiniteTimeAction* clone() const override { return nullptr; }
    FiniteTimeAction* reverse() const override { return nullptr; }

protected:
    float _duration = 0;
};

/// Makes an action that belongs to the current pool.
template <typename T, typename... Arguments>
T* makeAction(Arguments&&... arguments) {
    return autoreleased(new T(std::forward<Arguments>(arguments)...));
}

}  // namespace engine

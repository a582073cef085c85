#include "actions/Spawn.h"

#include <algorithm>
#include <cfloat>

#include "actions/DelayTime.h"

namespace engine {

Spawn* Spawn::create(const std::vector<FiniteTimeAction*>& actions) {
    if (actions.empty() || std::find(actions.begin(), actions.end(), nullptr) != actions.end()) return nullptr;
    return makeAction<Spawn>(actions);
}

Spawn::Spawn(const std::vector<FiniteTimeAction*>& actions) : _actions(actions.begin(), actions.end()) {
    float longest = 0;
    for (const FiniteTimeAction* action : actions) longest = std::max(longest, action->getDuration());
    setDurationAboveZero(longest);
    for (FiniteTimeAction* action : actions) {
        const float rest = longest - action->getDuration();
        if (rest > 0) {
            _timed.emplace_back(Sequence::createWithTwoActions(action, DelayTime::create(rest)));
        } else if (longest <= FLT_EPSILON) {
            // Instant actions run once, at the end, and not on both steps.
            _timed.emplace_back(Sequence::createWithTwoActions(DelayTime::create(0), action));
        } else {
            _timed.emplace_back(action);
        }
    }
}

Spawn* Spawn::clone() const {
    return create(madeFrom(_actions, [](auto& action) { return action.clone(); }));
}

Spawn* Spawn::reverse() const {
    // A shorter action waits first and then runs backwards.
    return create(madeFrom(_timed, [](auto& action) { return action.reverse(); }));
}

void Spawn::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    for (ActionPart<>& part : _timed) part.startWithTarget(target);
}

void Spawn::stop() {
    for (ActionPart<>& part : _timed) part.stop();
    ActionInterval::stop();
}

void Spawn::update(float time) {
    for (ActionPart<>& part : _timed) part.update(time);
}

}  // namespace engine

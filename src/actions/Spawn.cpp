#include "actions/Spawn.h"

#include <algorithm>
#include <cfloat>

#include "actions/DelayTime.h"

namespace engine {

Spawn* Spawn::create(const std::vector<FiniteTimeAction*>& actions) {
    if (actions.empty() || std::find(actions.begin(), actions.end(), nullptr) != actions.end()) return nullptr;
    Vector<FiniteTimeAction*> kept;
    for (FiniteTimeAction* action : actions) kept.pushBack(action);
    return makeAction<Spawn>(std::move(kept));
}

Spawn::Spawn(Vector<FiniteTimeAction*> actions) : _actions(std::move(actions)) {
    float longest = 0;
    for (const FiniteTimeAction* action : _actions) longest = std::max(longest, action->getDuration());
    setDurationAboveZero(longest);
    for (FiniteTimeAction* action : _actions) {
        const float rest = longest - action->getDuration();
        if (rest > 0) {
            _timed.pushBack(Sequence::createWithTwoActions(action, DelayTime::create(rest)));
        } else if (longest <= FLT_EPSILON) {
            // Instant actions run once, at the end, and not on both steps.
            _timed.pushBack(Sequence::createWithTwoActions(DelayTime::create(0), action));
        } else {
            _timed.pushBack(action);
        }
    }
}

Spawn* Spawn::clone() const {
    return create(madeFrom(_actions, [](auto* action) { return action->clone(); }));
}

Spawn* Spawn::reverse() const {
    // A shorter action waits first and then runs backwards.
    return create(madeFrom(_timed, [](auto* action) { return action->reverse(); }));
}

void Spawn::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    for (FiniteTimeAction* action : _timed) action->startWithTarget(target);
}

void Spawn::stop() {
    for (FiniteTimeAction* action : _timed) action->stop();
    ActionInterval::stop();
}

void Spawn::update(float time) {
    for (FiniteTimeAction* action : _timed) action->update(time);
}

}  // namespace engine

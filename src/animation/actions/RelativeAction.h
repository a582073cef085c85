#pragma once

#include "actions/ActionInterval.h"
#include "actions/ActionPart.h"

namespace engine::extension {

/// Plays a timed action on a follower's own value, without its set's. Left to itself the action would start from the
/// combined one, and the set's share would come in twice.
class RelativeAction : public ActionInterval {
public:
    enum Property { POSITION, SCALE, ROTATION, OPACITY, COLOR };

    static RelativeAction* create(FiniteTimeAction* action, Property property) {
        return action ? makeAction<RelativeAction>(action, property) : nullptr;
    }
    RelativeAction(FiniteTimeAction* action, Property property)
        : ActionInterval(action->getDuration()), _inner(action), _property(property) {}

    RelativeAction* clone() const override { return create(_inner->clone(), _property); }
    RelativeAction* reverse() const override { return create(_inner->reverse(), _property); }
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float time) override;

private:
    ActionPart<> _inner;
    Property _property;
    const Node* _ownValues = nullptr;  // The target's; null when that is no follower.
};

}  // namespace engine::extension

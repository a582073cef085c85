#pragma once

#include "actions/Repeat.h"
#include "actions/Sequence.h"

namespace engine::extension {

/// A loop that can be set to any point of its round.
class RepeatForeverEx : public RepeatForever {
public:
    static RepeatForeverEx* create(FiniteTimeAction* action) {
        if (!action) return nullptr;
        // Only what has a duration can be looped.
        auto* interval = dynamic_cast<ActionInterval*>(action);
        return makeAction<RepeatForeverEx>(interval ? interval : Sequence::create({action}));
    }
    using RepeatForever::RepeatForever;

    RepeatForeverEx* clone() const override { return create(getInnerAction()->clone()); }
    float getLoopDuration() const { return getInnerAction()->getDuration(); }
    void updateInner(float progress) { getInnerAction()->update(progress); }
    /// The next round finds no target.
    void endWithThisRound() { setTarget(nullptr); }
};

}  // namespace engine::extension

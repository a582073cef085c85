#pragma once

#include "actions/Repeat.h"
#include "actions/Sequence.h"

namespace engine::extension {

/// The action itself, or a sequence around an instant one: only what has a duration can be looped or sped up.
inline ActionInterval* withDuration(FiniteTimeAction* action) {
    auto* interval = dynamic_cast<ActionInterval*>(action);
    return interval ? interval : Sequence::create({action});
}

/// A loop that can be set to any point of its round.
class RepeatForeverEx : public RepeatForever {
public:
    static RepeatForeverEx* create(FiniteTimeAction* action) {
        return action ? makeAction<RepeatForeverEx>(withDuration(action)) : nullptr;
    }
    using RepeatForever::RepeatForever;

    RepeatForeverEx* clone() const override { return create(getInnerAction()->clone()); }
    float getLoopDuration() const { return getInnerAction()->getDuration(); }
    void updateInner(float progress) { getInnerAction()->update(progress); }
};

}  // namespace engine::extension

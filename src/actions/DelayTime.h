#pragma once

#include "actions/ActionInterval.h"

namespace engine {

/// Waits.
class DelayTime : public ActionInterval {
public:
    static DelayTime* create(float duration) { return makeAction<DelayTime>(duration); }
    using ActionInterval::ActionInterval;

    DelayTime* clone() const override { return create(_duration); }
    DelayTime* reverse() const override { return create(_duration); }
};

}  // namespace engine

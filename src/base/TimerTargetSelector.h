#pragma once

#include "base/Timer.h"

namespace engine {

/// Calls a member function of its target.
class TimerTargetSelector : public Timer {
public:
    using Selector = void (Ref::*)(float);

    explicit TimerTargetSelector(Selector selector) : _selector(selector) {}

    Selector getSelector() const { return _selector; }
    void trigger(float time) override { (static_cast<Ref*>(_target)->*_selector)(time); }

private:
    const Selector _selector;
};

}  // namespace engine

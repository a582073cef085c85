#pragma once

#include <functional>

#include "actions/ActionInterval.h"

namespace engine {

/// Calls back with numbers on the way from one to another.
class ActionFloat : public ActionInterval {
public:
    using Callback = std::function<void(float)>;

    static ActionFloat* create(float duration, float from, float to, Callback callback) {
        return makeAction<ActionFloat>(duration, from, to, std::move(callback));
    }
    ActionFloat(float duration, float from, float to, Callback callback)
        : ActionInterval(duration), _from(from), _to(to), _callback(std::move(callback)) {}

    ActionFloat* clone() const override { return create(_duration, _from, _to, _callback); }
    ActionFloat* reverse() const override { return create(_duration, _to, _from, _callback); }
    void update(float time) override {
        if (_callback) _callback(_to - (1 - time) * (_to - _from));
    }

private:
    float _from;
    float _to;
    Callback _callback;
};

}  // namespace engine

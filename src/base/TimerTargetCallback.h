#pragma once

#include <functional>
#include <string>

#include "base/Timer.h"

namespace engine {

/// Calls a function that its target knows by a key.
class TimerTargetCallback : public Timer {
public:
    TimerTargetCallback(std::function<void(float)> callback, std::string key)
        : _callback(std::move(callback)), _key(std::move(key)) {}

    const std::string& getKey() const { return _key; }
    void trigger(float time) override {
        if (_callback) _callback(time);
    }

private:
    const std::function<void(float)> _callback;
    const std::string _key;
};

}  // namespace engine

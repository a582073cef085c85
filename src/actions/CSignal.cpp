#include "actions/CSignal.h"

namespace engine {

void CSignal::sendValue(float value) {
    // A script that is called here may end the signal, or connect more: they begin with the next value.
    const size_t count = _updaters.size();
    for (size_t i = 0; _target && i < count; ++i) _updaters[i]->applyValue(*_target, value);
}

float Cubic::valueAt(float time) const {
    if (_keys.empty()) return time;
    float value = 0;
    for (size_t i = 0; i + 1 < _keys.size(); ++i) {
        const Key& key = _keys[i];
        if (time < key.time || time > _keys[i + 1].time) continue;
        const float x = time - key.time;
        value = key.d * x * x * x + key.c * x * x + (key.b * x + key.a);
    }
    return value;
}

}  // namespace engine

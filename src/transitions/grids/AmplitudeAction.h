#pragma once

#include <cmath>

#include "actions/ActionInterval.h"
#include "actions/ActionPart.h"

namespace engine {

/// Plays an effect over its own duration, with the amplitude rate `Strength(time)` to the power of a rate.
template <float (*Strength)(float)>
class AmplitudeAction : public ActionInterval {
public:
    static AmplitudeAction* create(ActionInterval* effect, float duration) {
        return effect ? makeAction<AmplitudeAction>(effect, duration) : nullptr;
    }
    AmplitudeAction(ActionInterval* effect, float duration) : ActionInterval(duration), _effect(effect) {}

    float getRate() const { return _rate; }
    void setRate(float rate) { _rate = rate; }

    AmplitudeAction* clone() const override { return create(_effect->clone(), _duration); }
    AmplitudeAction* reverse() const override { return create(_effect->reverse(), _duration); }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        _effect.startWithTarget(target);
    }
    void stop() override {
        _effect.stop();
        ActionInterval::stop();
    }
    void update(float time) override {
        _effect.get()->setAmplitudeRate(std::pow(Strength(time), _rate));
        _effect.update(time);
    }

private:
    ActionPart<ActionInterval> _effect;
    float _rate = 1;
};

namespace amplitudes {
inline float rising(float time) {
    return time;
}
inline float falling(float time) {
    return 1 - time;
}
inline float risingAndFalling(float time) {
    return 1 - std::abs(1 - 2 * time);
}
}  // namespace amplitudes

using AccelAmplitude = AmplitudeAction<amplitudes::rising>;
using DeccelAmplitude = AmplitudeAction<amplitudes::falling>;
using AccelDeccelAmplitude = AmplitudeAction<amplitudes::risingAndFalling>;

}  // namespace engine

#pragma once

#include <array>

#include "actions/ActionInterval.h"
#include "actions/ActionPart.h"
#include "actions/easing.h"

namespace engine {

/// Plays an action along a bent time line. The kinds differ in their curve, see easing.h, and in what plays them
/// backwards.
class ActionEase : public ActionInterval {
public:
    ActionInterval* getInnerAction() const { return _inner.get(); }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        _inner.startWithTarget(target);
    }
    void stop() override {
        _inner.stop();
        ActionInterval::stop();
    }
    void update(float time) override { _inner.update(time); }

protected:
    explicit ActionEase(ActionInterval* action) : ActionInterval(action->getDuration()), _inner(action) {}

    ActionPart<ActionInterval> _inner;
};

/// An ease that is all in its curve.
template <float (*Curve)(float), float (*ReverseCurve)(float)>
class CurveEase : public ActionEase {
public:
    static CurveEase* create(ActionInterval* action) { return action ? makeAction<CurveEase>(action) : nullptr; }
    explicit CurveEase(ActionInterval* action) : ActionEase(action) {}

    CurveEase* clone() const override { return create(_inner->clone()); }
    ActionInterval* reverse() const override { return CurveEase<ReverseCurve, Curve>::create(_inner->reverse()); }
    void update(float time) override { _inner.update(Curve(time)); }
};

using EaseSineIn = CurveEase<easing::sineIn, easing::sineOut>;
using EaseSineOut = CurveEase<easing::sineOut, easing::sineIn>;
using EaseSineInOut = CurveEase<easing::sineInOut, easing::sineInOut>;
using EaseExponentialIn = CurveEase<easing::expoIn, easing::expoOut>;
using EaseExponentialOut = CurveEase<easing::expoOut, easing::expoIn>;
using EaseExponentialInOut = CurveEase<easing::expoInOut, easing::expoInOut>;
using EaseBounceIn = CurveEase<easing::bounceIn, easing::bounceOut>;
using EaseBounceOut = CurveEase<easing::bounceOut, easing::bounceIn>;
using EaseBounceInOut = CurveEase<easing::bounceInOut, easing::bounceInOut>;
using EaseBackIn = CurveEase<easing::backIn, easing::backOut>;
using EaseBackOut = CurveEase<easing::backOut, easing::backIn>;
using EaseBackInOut = CurveEase<easing::backInOut, easing::backInOut>;
// These keep their curve when they are reversed.
using EaseQuadraticActionIn = CurveEase<easing::quadIn, easing::quadIn>;
using EaseQuadraticActionOut = CurveEase<easing::quadOut, easing::quadOut>;
using EaseQuadraticActionInOut = CurveEase<easing::quadInOut, easing::quadInOut>;
using EaseCubicActionIn = CurveEase<easing::cubicIn, easing::cubicIn>;
using EaseCubicActionOut = CurveEase<easing::cubicOut, easing::cubicOut>;
using EaseCubicActionInOut = CurveEase<easing::cubicInOut, easing::cubicInOut>;
using EaseQuarticActionIn = CurveEase<easing::quartIn, easing::quartIn>;
using EaseQuarticActionOut = CurveEase<easing::quartOut, easing::quartOut>;
using EaseQuarticActionInOut = CurveEase<easing::quartInOut, easing::quartInOut>;
using EaseQuinticActionIn = CurveEase<easing::quintIn, easing::quintIn>;
using EaseQuinticActionOut = CurveEase<easing::quintOut, easing::quintOut>;
using EaseQuinticActionInOut = CurveEase<easing::quintInOut, easing::quintInOut>;
using EaseCircleActionIn = CurveEase<easing::circIn, easing::circIn>;
using EaseCircleActionOut = CurveEase<easing::circOut, easing::circOut>;
using EaseCircleActionInOut = CurveEase<easing::circInOut, easing::circInOut>;

/// Has a rate but no curve, and neither copies nor runs backwards.
class EaseRateAction : public ActionEase {
public:
    static EaseRateAction* create(ActionInterval* action, float rate) {
        return action ? makeAction<EaseRateAction>(action, rate) : nullptr;
    }
    EaseRateAction(ActionInterval* action, float rate) : ActionEase(action), _rate(rate) {}

    float getRate() const { return _rate; }

protected:
    float _rate;
};

/// The time to the power of a rate.
template <float (*Curve)(float, float), bool InvertsRate>
class RateEase : public EaseRateAction {
public:
    static RateEase* create(ActionInterval* action, float rate) {
        return action ? makeAction<RateEase>(action, rate) : nullptr;
    }
    using EaseRateAction::EaseRateAction;

    RateEase* clone() const override { return create(_inner->clone(), _rate); }
    RateEase* reverse() const override { return create(_inner->reverse(), InvertsRate ? 1 / _rate : _rate); }
    void update(float time) override { _inner.update(Curve(time, _rate)); }
};

using EaseIn = RateEase<easing::rateIn, true>;
using EaseOut = RateEase<easing::rateOut, true>;
using EaseInOut = RateEase<easing::rateInOut, false>;

/// Swings around its start or its end, once in a period.
template <float (*Curve)(float, float), float (*ReverseCurve)(float, float)>
class ElasticEase : public ActionEase {
public:
    static ElasticEase* create(ActionInterval* action, float period = easing::elasticPeriod) {
        return action ? makeAction<ElasticEase>(action, period) : nullptr;
    }
    ElasticEase(ActionInterval* action, float period) : ActionEase(action), _period(period) {}

    ElasticEase* clone() const override { return create(_inner->clone(), _period); }
    ActionInterval* reverse() const override {
        return ElasticEase<ReverseCurve, Curve>::create(_inner->reverse(), _period);
    }
    void update(float time) override { _inner.update(Curve(time, _period)); }

private:
    float _period;
};

using EaseElasticIn = ElasticEase<easing::elasticIn, easing::elasticOut>;
using EaseElasticOut = ElasticEase<easing::elasticOut, easing::elasticIn>;
using EaseElasticInOut = ElasticEase<easing::elasticInOut, easing::elasticInOut>;

/// Follows a cubic curve through heights that are set afterwards.
class EaseBezierAction : public ActionEase {
public:
    using Heights = std::array<float, 4>;

    static EaseBezierAction* create(ActionInterval* action, const Heights& heights = {}) {
        return action ? makeAction<EaseBezierAction>(action, heights) : nullptr;
    }
    EaseBezierAction(ActionInterval* action, const Heights& heights) : ActionEase(action), _heights(heights) {}

    void setBezierParameters(float p0, float p1, float p2, float p3) { _heights = {p0, p1, p2, p3}; }
    EaseBezierAction* clone() const override { return create(_inner->clone(), _heights); }
    EaseBezierAction* reverse() const override {
        return create(_inner->reverse(), {_heights[3], _heights[2], _heights[1], _heights[0]});
    }
    void update(float time) override {
        _inner.update(easing::bezierValue(_heights[0], _heights[1], _heights[2], _heights[3], time));
    }

private:
    Heights _heights;
};

}  // namespace engine

#include <array>
#include <cmath>
#include <stdexcept>

#include "actions/ActionEase.h"
#include "actions/CallFunc.h"
#include "actions/CurveAction.h"
#include "actions/DelayTime.h"
#include "actions/FadeTo.h"
#include "actions/Flip.h"
#include "actions/MoveBy.h"
#include "actions/ProgressTo.h"
#include "actions/Repeat.h"
#include "actions/RotateBy.h"
#include "actions/ScaleTo.h"
#include "actions/Spawn.h"
#include "actions/Speed.h"
#include "actions/TintTo.h"
#include "bindings/ScriptArea.h"
#include "script/ScriptType.h"
#include "transitions/grids/surfaceEffects.h"

namespace engine {

extern ScriptType cAction;

/// Scripts give counts as fractions.
static int64_t whole(float count) {
    return std::abs(count) < 9e18f ? static_cast<int64_t>(count) : 0;
}

// --- CCallFunc ---

/// A method doesn't keep its object alive, and nor does one of the engine's own.
static ScriptCallback callbackOf(PyObject* callable) {
    PyObject* object = PyCFunction_Check(callable) ? PyCFunction_GET_SELF(callable) : nullptr;
    if (!object || !PyType_SUPPORTS_WEAKREFS(Py_TYPE(object))) return ScriptCallback(callable);
    return {object, reinterpret_cast<PyCFunctionObject*>(callable)->m_ml->ml_name};
}

/// Takes what to call and up to ten arguments for it.
static int initialiseCallFunc(PyObject* self, PyObject* arguments, PyObject*) {
    auto& wrapper = PyWrapper::enter(self);
    prepareForObject(wrapper);
    if (PyTuple_GET_SIZE(arguments) == 0) {
        PyErr_SetString(PyExc_TypeError, "CCallFunc() takes at least 1 argument (0 given)");
        return -1;
    }
    const ScriptCallback callback = callbackOf(PyTuple_GET_ITEM(arguments, 0));
    const PyOwned others(PyTuple_GetSlice(arguments, 1, 11));
    if (callback) wrapper.link(CallFunc::createWithScript(callback, others.get()));
    return 0;
}

// --- Own methods ---

template <typename T>
static constexpr ScriptMethod compositeMethods[] = {
    function<[](FiniteTimeAction* first, FiniteTimeAction* second) { return T::createWithTwoActions(first, second); }>(
        "CreateWithTwoActions(first, second)"),
};
template <typename T>
static constexpr ScriptMethod rotationMethods[] = {
    function<[](float duration, Vec3 angles) { return T::createWithAngle3D(duration, angles); }>(
        "CreateWithAngle3D(seconds, x, y, z)"),
};
static constexpr ScriptMethod moveToMethods[] = {
    method<"MoveTo", "setEndPos",
           [](MoveTo& move, Vec2 end, Opt<float> z) {
               move.setEndPos({end.x, end.y, z});
           }>("SetEndPos(x, y)", "z"),
};

/// What "Reverse" gives has the same script type, but is another kind of action.
static Waves3D& waves(Action& action) {
    auto* effect = dynamic_cast<Waves3D*>(&action);
    if (!effect) throw std::runtime_error("reversed waves have no amplitude of their own: set it before reversing");
    return *effect;
}
static constexpr ScriptMethod wavesMethods[] = {
    method<"Waves3D", "getAmplitude", [](Action& action) { return waves(action).getAmplitude(); }>("GetAmplitude"),
    method<"Waves3D", "setAmplitude", [](Action& action, float amplitude) { waves(action).setAmplitude(amplitude); }>(
        "SetAmplitude(amplitude)"),
    method<"Waves3D", "getAmplitudeRate", [](Action& action) { return waves(action).getAmplitudeRate(); }>(
        "GetAmplitudeRate"),
    method<"Waves3D", "setAmplitudeRate", [](Action& action, float rate) { waves(action).setAmplitudeRate(rate); }>(
        "SetAmplitudeRate(rate)"),
};

// --- The types ---

template <typename T>
static constexpr ScriptType actionType(const char* name, const ScriptCreator& creator,
                                       std::span<const ScriptMethod> methods = {}) {
    return {
        .name = name,
        .wraps = &scriptTypeOf<T>,
        .methods = methods,
        .ancestor = &cAction,
        .creator = creator,
        .creationError = name + 1,  // Without the "C".
        .entrusted = true,
    };
}
template <typename T>
static constexpr ScriptType ease(const char* name) {
    return actionType<T>(name, creator<[](ActionInterval* action) { return T::create(action); }>("(action)"));
}
template <typename T>
static constexpr ScriptType rateEase(const char* name) {
    return actionType<T>(
        name, creator<[](ActionInterval* action, float rate) { return T::create(action, rate); }>("(action, rate)"));
}
template <typename T>
static constexpr ScriptType elasticEase(const char* name) {
    return actionType<T>(name, creator<[](ActionInterval* action, Opt<float, easing::elasticPeriod> period) {
                             return T::create(action, period);
                         }>("(action)", "period"));
}

static ScriptType actionTypes[] = {
    // No module has these: they name what a composite wants when it is given another kind of action.
    actionType<FiniteTimeAction>("CFiniteTimeAction", {}),
    actionType<ActionInterval>("CActionInterval", {}),

    // Actions made of others.
    actionType<Sequence>(
        "CSequence",
        creator<[](const std::vector<FiniteTimeAction*>& list) { return Sequence::create(list); }>("(actions)"),
        compositeMethods<Sequence>),
    actionType<Spawn>(
        "CSpawn", creator<[](const std::vector<FiniteTimeAction*>& list) { return Spawn::create(list); }>("(actions)"),
        compositeMethods<Spawn>),
    actionType<Repeat>("CRepeat", creator<[](FiniteTimeAction* action, float times) {
                           return Repeat::create(action, static_cast<unsigned>(whole(times)));
                       }>("(action, times)")),
    actionType<RepeatForever>(
        "CRepeatForever", creator<[](ActionInterval* action) { return RepeatForever::create(action); }>("(action)")),
    actionType<Speed>(
        "CSpeed",
        creator<[](ActionInterval* action, float speed) { return Speed::create(action, speed); }>("(action, speed)")),

    // Over a time.
    actionType<DelayTime>("CDelayTime",
                          creator<[](float duration) { return DelayTime::create(duration); }>("(seconds)")),
    actionType<MoveBy>(
        "CMoveBy",
        creator<[](float duration, Vec2 way, Opt<float> z) { return MoveBy::create(duration, Vec3(way.x, way.y, z)); }>(
            "(seconds, x, y)", "z")),
    actionType<MoveTo>(
        "CMoveTo",
        creator<[](float duration, Vec2 end, Opt<float> z) { return MoveTo::create(duration, Vec3(end.x, end.y, z)); }>(
            "(seconds, x, y)", "z"),
        moveToMethods),
    actionType<RotateBy>(
        "CRotateBy",
        creator<[](float duration, float angle) { return RotateBy::create(duration, angle); }>("(seconds, degrees)"),
        rotationMethods<RotateBy>),
    actionType<RotateTo>(
        "CRotateTo",
        creator<[](float duration, float angle) { return RotateTo::create(duration, angle); }>("(seconds, degrees)"),
        rotationMethods<RotateTo>),
    actionType<ScaleBy>(
        "CScaleBy",
        creator<[](float duration, float x, float y, Opt<float, 1.f> z) { return ScaleBy::create(duration, x, y, z); }>(
            "(seconds, x, y)", "z")),
    actionType<ScaleTo>(
        "CScaleTo",
        creator<[](float duration, float x, float y, Opt<float, 1.f> z) { return ScaleTo::create(duration, x, y, z); }>(
            "(seconds, x, y)", "z")),
    actionType<FadeTo>("CFadeTo",
                       creator<[](float duration, uint8_t opacity) { return FadeTo::create(duration, opacity); }>(
                           "(seconds, opacity)")),
    actionType<FadeIn>("CFadeIn", creator<[](float duration) { return FadeIn::create(duration); }>("(seconds)")),
    actionType<FadeOut>("CFadeOut", creator<[](float duration) { return FadeOut::create(duration); }>("(seconds)")),
    actionType<TintTo>("CTintTo",
                       creator<[](float duration, Color3B color) { return TintTo::create(duration, color); }>(
                           "(seconds, red, green, blue)")),
    actionType<JumpBy>("CJumpBy", creator<[](float duration, Vec2 way, float height, float jumps) {
                           return JumpBy::create(duration, way, height, static_cast<int>(whole(jumps)));
                       }>("(seconds, x, y, height, jumps)")),
    actionType<BezierBy>("CBezierBy", creator<[](float duration, Vec2 end, Vec2 control1, Vec2 control2) {
                             return BezierBy::create(duration, {end, control1, control2});
                         }>("(seconds, endX, endY, control1X, control1Y, control2X, control2Y)")),
    actionType<BezierTo>("CBezierTo", creator<[](float duration, Vec2 end, Vec2 control1, Vec2 control2) {
                             return BezierTo::create(duration, {end, control1, control2});
                         }>("(seconds, endX, endY, control1X, control1Y, control2X, control2Y)")),
    actionType<ProgressTo>(
        "CProgressTo",
        creator<[](float duration, float to) { return ProgressTo::create(duration, to); }>("(seconds, to)")),
    actionType<ProgressFromTo>(
        "CProgressFromTo",
        creator<[](float duration, float from, float to) { return ProgressFromTo::create(duration, from, to); }>(
            "(seconds, from, to)")),

    // At once.
    actionType<Show>("CShow", creator<[] { return Show::create(); }>()),
    actionType<Hide>("CHide", creator<[] { return Hide::create(); }>()),
    actionType<FlipX>("CFlipX", creator<[](bool flip) { return FlipX::create(flip); }>("(flipped)")),
    actionType<FlipY>("CFlipY", creator<[](bool flip) { return FlipY::create(flip); }>("(flipped)")),
    actionType<CallFunc>("CCallFunc",
                         {.signature = {.arguments = "(callback, ...)"}, .initialise = initialiseCallFunc}),

    // Along a bent time line.
    rateEase<EaseIn>("CEaseIn"),
    rateEase<EaseOut>("CEaseOut"),
    rateEase<EaseInOut>("CEaseInOut"),
    ease<EaseExponentialIn>("CEaseExponentialIn"),
    ease<EaseExponentialOut>("CEaseExponentialOut"),
    ease<EaseExponentialInOut>("CEaseExponentialInOut"),
    ease<EaseSineIn>("CEaseSineIn"),
    ease<EaseSineOut>("CEaseSineOut"),
    ease<EaseSineInOut>("CEaseSineInOut"),
    elasticEase<EaseElasticIn>("CEaseElasticIn"),
    elasticEase<EaseElasticOut>("CEaseElasticOut"),
    elasticEase<EaseElasticInOut>("CEaseElasticInOut"),

    // For grid nodes.
    actionType<Waves3D>("CWaves3D", creator<[](float duration, Size cells, unsigned count, float amplitude) {
                            return Waves3D::create(duration, cells, count, amplitude);
                        }>("(seconds, columns, rows, waves, amplitude)"),
                        wavesMethods),
    actionType<Shaky3D>("CShaky3D", creator<[](float duration, Size cells, int range, bool shakeZ) {
                            return Shaky3D::create(duration, cells, range, shakeZ);
                        }>("(seconds, columns, rows, range, shakeZ)")),
};

ScriptArea actionsArea() {
    static const auto all = [] {
        std::array<ScriptType*, std::size(actionTypes) + 1> pointers{&cAction};
        for (size_t i = 0; i < std::size(actionTypes); ++i) pointers[i + 1] = &actionTypes[i];
        return pointers;
    }();
    return {.types = all};
}

}  // namespace engine

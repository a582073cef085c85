#include "base/log.h"
#include "bindings/scene/setFinishTarget.h"
#include "effect/Effect3D.h"
#include "renderer/textures/PixelFormatOverride.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cNode;

static Effect3D* createEffect(Opt<const char*> file, Opt<int, -1> format, Opt<int, 1> reversed,
                              Opt<bool> disableIndependent) {
    const char* path = file;
    if (!path || !*path) return Effect3D::create();
    const PixelFormatOverride override(format);
    return Effect3D::create(path, reversed != 0, disableIndependent);
}

static bool initEffectWithFile(Effect3D& effect, const std::string& file, Opt<int, -1> format, Opt<int, 1> reversed,
                               Opt<bool> disableIndependent) {
    const PixelFormatOverride override(format);
    return effect.initWithFile(file, reversed != 0, disableIndependent);
}

/// Wrong arguments raise what they raise at the creation. The engine's own errors say what is wrong.
static PyObject* initWithFileOrRefuse(PyObject* self, PyObject* arguments, PyObject* keywords) {
    PyObject* result = MethodEntry<"Effect3D", "InitWithFile", initEffectWithFile>::keyed(self, arguments, keywords);
    if (!result && !PyErr_ExceptionMatches(PyExc_RuntimeError)) refuseCreation({.creationError = "Effect3D"});
    return result;
}

static constexpr ScriptMethod initWithFileMethod() {
    ScriptMethod entry = method<"Effect3D", "InitWithFile", initEffectWithFile>("InitWithFile(file)", "pixelFormat",
                                                                                "reversed", "disableIndependent");
    entry.keyed = initWithFileOrRefuse;
    return entry;
}

static void setLine(Effect3D& effect, float x1, float y1, float z1, float x2, float y2, float z2) {
    effect.setLine({x1, y1, z1}, {x2, y2, z2});
}

static void setEffectFinishTarget(Effect3D& effect, PyObject* callable, PyObject* argument) {
    if (!setFinishTarget(effect, callable, argument)) logDebugError("CEffect3D Can't call setOnFinishTarget!!");
}

static auto getAABB(Effect3D& effect, AnyArguments) {
    const auto [low, high] = effect.getAABB();
    return std::tuple(low.x, low.y, low.z, high.x, high.y, high.z);
}

static void enableEffectBloom(Effect3D& effect, bool enabled) {
    if (enabled) {
        effect.enableRenderFlags(EFFECT_BLOOM);
    } else {
        effect.disableRenderFlags(EFFECT_BLOOM);
    }
}

static constexpr ScriptMethod effect3DMethods[] = {
    initWithFileMethod(),
    method<"Effect3D", "SetAutoRemoveOnFinish", [](Effect3D& e, bool remove) { e.setAutoRemoveOnFinish(remove); }>(
        "SetAutoRemoveOnFinish(enabled)"),
    method<"Effect3D", "IsAutoRemoveOnFinish", [](Effect3D& e) { return e.isAutoRemoveOnFinish(); }>(
        "IsAutoRemoveOnFinish"),
    method<"Effect3D", "SetEnabled", [](Effect3D& e, bool enabled) { e.setEnabled(enabled); }>("SetEnabled(enabled)"),
    method<"Effect3D", "IsEnabled", [](Effect3D& e) { return e.isEnabled(); }>("IsEnabled"),
    method<"Effect3D", "IsOverlay", [](Effect3D& e) { return e.isOverlay(); }>("IsOverlay"),
    method<"Effect3D", "IsLoop", [](Effect3D& e) { return e.isLoop(); }>("IsLoop"),
    method<"Effect3D", "SetLine", setLine>("SetLine(startX, startY, startZ, endX, endY, endZ)"),
    method<"Effect3D", "SetOnFinishTarget", setEffectFinishTarget>("SetOnFinishTarget(callback, argument)"),
    method<"Effect3D", "SetOnlyKeepWorldTranslate", [](Effect3D& e, bool only) { e.setOnlyKeepWorldTranslate(only); }>(
        "SetOnlyKeepWorldTranslate(enabled)")
        .about("It then follows its parent's place, but doesn't turn or grow with it."),
    method<"Effect3D", "EnablePriorDraw", [](Effect3D& e, uint8_t prior) { e.enablePriorDraw(prior); }>(
        "EnablePriorDraw(prior)"),
    method<"Effect3D", "GetAABB", getAABB>("GetAABB"),
    method<"Effect3D", "EnableBloom", enableEffectBloom>("EnableBloom(enabled)"),
    method<"Effect3D", "EnableIndependenceUpdate",
           [](Effect3D& e, bool independent) { e.enableIndependenceUpdate(independent); }>(
        "EnableIndependenceUpdate(enabled)")
        .about("It then plays in real time, whatever the scheduler's time scale."),
    method<"Effect3D", "IsIndependenceUpdate", [](Effect3D& e) { return e.isIndependenceUpdate(); }>(
        "IsIndependenceUpdate"),
};

extern ScriptType cEffect3D;
ScriptType cEffect3D{
    .name = "CEffect3D",
    .wraps = &scriptTypeOf<Effect3D>,
    .methods = effect3DMethods,
    .ancestor = &cNode,
    .creator = creator<createEffect>("filename", "pixelFormat", "reversed", "disableIndependent"),
    .creationError = "Effect3D",
};

}  // namespace engine

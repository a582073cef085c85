#include "base/log.h"
#include "bindings/scene/setFinishTarget.h"
#include "particle3d/PSParticleSystem3D.h"
#include "particle3d/renderers/PSDrawing.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cNode;
extern ScriptType cParticleSystem3D;

using System = PSParticleSystem3D;

/// A script that can't be loaded leaves a system that shows nothing.
static System* createSystem(const char* file, const char* materialFile, Opt<const char*> texturePath,
                            Opt<bool> useOldTex) {
    System* system = System::create();
    if (const char* folder = texturePath) system->setTextureFolder(folder);
    system->setUseOldTexture(useOldTex);
    if (!system->initWithFilePathAndMaterialPath(file, materialFile)) {
        logError("ERROR: ParticleSystem3D can't load the script %s", file);
    }
    return system;
}

static void setEmitterParam(System& system, const std::string& emitter, const std::string& parameter, Opt<float> first,
                            Opt<float> second, Opt<float> third, Opt<float> fourth) {
    system.setEmitterParam(emitter, parameter, {first, second, third, fourth});
}

static void setSystemFinishTarget(System& system, PyObject* callable, PyObject* argument) {
    if (!setFinishTarget(system, callable, argument)) logDebugError("ParticleSystem3D Can't call setOnFinishTarget!!");
}

template <PSDrawing::Flag Flag>
static void enableEffect(System& system, bool enabled) {
    enabled ? system.addPostEffectFlag(Flag) : system.removePostEffectFlag(Flag);
}

static constexpr ScriptMethod systemMethods[] = {
    method<"PSParticleSystem3D", "StartSystem", [](System& s) { s.startParticleSystem(); }>("StartSystem"),
    method<"PSParticleSystem3D", "StopSystem", [](System& s) { s.stopParticleSystem(); }>("StopSystem"),
    method<"PSParticleSystem3D", "PauseSystem", [](System& s) { s.pauseParticleSystem(); }>("PauseSystem"),
    method<"PSParticleSystem3D", "ResumeSystem", [](System& s) { s.resumeParticleSystem(); }>("ResumeSystem"),
    method<"PSParticleSystem3D", "SetAutoRemoveOnFinish",
           [](System& s, bool remove) { s.setAutoRemoveOnFinish(remove); }>("SetAutoRemoveOnFinish(enabled)"),
    method<"PSParticleSystem3D", "IsAutoRemoveOnFinish", [](System& s) { return s.isAutoRemoveOnFinish(); }>(
        "IsAutoRemoveOnFinish"),
    method<"PSParticleSystem3D", "SetPlaySpeed", [](System& s, float speed) { s.setPlaySpeed(speed); }>(
        "SetPlaySpeed(speed)"),
    method<"PSParticleSystem3D", "SetEmitterParamVec3", setEmitterParam>("SetEmitterParam(emitter, parameter)",
                                                                         "value1", "value2", "value3", "value4"),
    method<"PSParticleSystem3D", "EnableCheckAABBVisible",
           [](System& s, bool check) { s.enableCheckAABBVisible(check); }>("EnableCheckAABBVisible(enabled)"),
    method<"PSParticleSystem3D", "SetEnabled", [](System& s, bool enabled) { s.setEnabled(enabled); }>(
        "SetEnabled(enabled)"),
    method<"PSParticleSystem3D", "IsEnabled", [](System& s) { return s.isEnabled(); }>("IsEnabled"),
    method<"PSParticleSystem3D", "SetOnFinishTarget", setSystemFinishTarget>("SetOnFinishTarget(callback, argument)"),
    method<"PSParticleSystem3D", "EnablePriorDraw", [](System& s, bool prior) { s.setPriorDraw(prior); }>(
        "EnablePriorDraw(enabled)"),
    method<"PSParticleSystem3D", "IsRepeat", [](System& s, const std::string& name) { return s.isRepeat(name); }>(
        "IsRepeat(emitter)"),
    method<"PSParticleSystem3D", "EnableBloom", enableEffect<PSDrawing::BLOOM>>("EnableBloom(enabled)"),
    method<"PSParticleSystem3D", "EnableRefraction", enableEffect<PSDrawing::REFRACTION>>("EnableRefraction(enabled)"),
};

ScriptType cParticleSystem3D{
    .name = "CParticleSystem3D",
    .wraps = &scriptTypeOf<System>,
    .methods = systemMethods,
    .ancestor = &cNode,
    .creator = creator<createSystem>("(file, materialFile)", "texturePath", "useOldTex"),
    .creationError = "ParticleSystem3D",
};

}  // namespace engine

#include "base/log.h"
#include "bindings/scene/setFinishTarget.h"
#include "particles/ParticleSystemQuad.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cNode;
extern ScriptType cParticleSystem;

static void setOnFinishTarget(ParticleSystem& system, PyObject* callable, PyObject* argument) {
    if (!setFinishTarget(system, callable, argument)) logDebugError("ParticleSystem Can't call setOnFinishTarget!!");
}

static constexpr ScriptMethod particleMethods[] = {
    method<"ParticleSystem", "getDuration", [](ParticleSystem& s) { return s.getDuration(); }>("GetDuration"),
    method<"ParticleSystem", "SetDuration", [](ParticleSystem& s, float seconds) { s.setDuration(seconds); }>(
        "SetDuration(seconds)"),
    method<"ParticleSystem", "StopSystem", [](ParticleSystem& s, Opt<bool> clear) { s.stopSystem(clear); }>(
        "StopSystem", "clearAliveParticle"),
    method<"ParticleSystem", "ResumeSystem", [](ParticleSystem& s) { s.resumeSystem(); }>("ResumeSystem"),
    method<"ParticleSystem", "ResetSystem", [](ParticleSystem& s) { s.resetSystem(); }>("ResetSystem"),
    method<"ParticleSystem", "SetPositionType", [](ParticleSystem& s, int type) { s.setPositionType(type); }>(
        "SetPositionType(kind)"),
    method<"ParticleSystem", "getPositionType", [](ParticleSystem& s) { return s.getPositionType(); }>(
        "GetPositionType"),
    method<"ParticleSystem", "SetBlendAdditive",
           [](ParticleSystem& s, bool additive) { s.setBlendAdditive(additive); }>("SetBlendAdditive(additive)"),
    method<"ParticleSystem", "isBlendAdditive", [](ParticleSystem& s) { return s.isBlendAdditive(); }>(
        "IsBlendAdditive"),
    method<"ParticleSystem", "SetParticleParam",
           [](ParticleSystem& s, int index, float value) { s.setParticleParam(index, value); }>(
        "SetParticleParam(index, value)"),
    method<"ParticleSystem", "GetParticleParam",
           [](ParticleSystem& s, int index) { return s.getParticleParam(index); }>("GetParticleParam(index)"),
    method<"ParticleSystem", "SetBlendFunc", [](ParticleSystem& s, BlendFunc blend) { s.setBlendFunc(blend); }>(
        "SetBlendFunc(source, destination)"),
    method<"ParticleSystem", "GetBlendFunc", [](ParticleSystem& s) { return s.getBlendFunc(); }>("GetBlendFunc"),
    method<"ParticleSystem", "SetAutoRemoveOnFinish",
           [](ParticleSystem& s, bool remove) { s.setAutoRemoveOnFinish(remove); }>("SetAutoRemoveOnFinish(enabled)"),
    method<"ParticleSystem", "IsAutoRemoveOnFinish", [](ParticleSystem& s) { return s.isAutoRemoveOnFinish(); }>(
        "IsAutoRemoveOnFinish"),
    method<"ParticleSystem", "SetOnFinishTarget", setOnFinishTarget>("SetOnFinishTarget(callback, argument)"),
};

ScriptType cParticleSystem{
    .name = "CParticleSystem",
    .wraps = &scriptTypeOf<ParticleSystem>,
    .methods = particleMethods,
    .ancestor = &cNode,
};

static constexpr ScriptMethod quadMethods[] = {
    method<"ParticleSystemQuad", "InitWithFile",
           [](ParticleSystemQuad& s, const std::string& file, Opt<bool> useExistFrame) {
               return s.initWithFile(file, useExistFrame);
           }>("InitWithFile(file)", "useExistFrame"),
};

extern ScriptType cParticleSystemQuad;
ScriptType cParticleSystemQuad{
    .name = "CParticleSystemQuad",
    .wraps = &scriptTypeOf<ParticleSystemQuad>,
    .methods = quadMethods,
    .ancestor = &cParticleSystem,
    .creator = creator<[](Opt<const char*> file, Opt<bool> useExistFrame) {
        const char* path = file;
        return ParticleSystemQuad::create(path ? path : "", useExistFrame);
    }>("filePath", "useExistFrame"),
    .creationError = "ParticleSystemQuad",
};

}  // namespace engine

#include "bindings/services/serviceBindings.h"
#include "map/ARManager.h"
#include "script/ScriptModule.h"

namespace engine {

static constexpr ScriptMethod functions[] = {
    function<ARManager::isARSupportDevice>("IsARSupportDevice"),
    function<[](const char*, PyObject*) {}>("GetCurrentGKCloudPlayer"),
    function<[] {}>("RequestReviewApp"),
};

static constexpr ScriptMethod managerMethods[] = {
    method<"ARManager", "SetDelegate", [](ARManager& m, PyObject* delegate) { m.setDelegate(delegate); }>(
        "SetDelegate"),
    method<"ARManager", "InitManager", [](ARManager& m) { return m.initManager(); }>("InitManager"),
    method<"ARManager", "ResetAR", [](ARManager& m, bool first, bool second) { return m.resetAR(first, second); }>(
        "ResetAR"),
    method<"ARManager", "Pause", [](ARManager& m) { m.pause(); }>("Pause"),
    method<"ARManager", "NotiifyRecreateBgSprite", [](ARManager& m) { m.notifyRecreateBgSprite(); }>(
        "NotiifyRecreateBgSprite"),
    method<"ARManager", "GetFeaturesPoints", [](ARManager& m) { return m.getFeaturesPoints(); }>("GetFeaturesPoints"),
    functions[0],
    functions[1],
    functions[2],
};

/// No module offers it on a machine that tracks nothing.
ScriptType cARManager{
    .name = "CARManager",
    .wraps = &scriptTypeOf<ARManager>,
    .methods = managerMethods,
    .creator = plainCreator<ARManager>,
};

void makeIosModule() {
    makeScriptModule("C_ios", functions);
}

}  // namespace engine

#include "bindings/services/serviceBindings.h"
#include "map/ARManager.h"
#include "script/ScriptModule.h"

namespace engine {

static constexpr ScriptMethod iosMethods[] = {
    function<ARManager::isARSupportDevice>("IsARSupportDevice"),
    function<[](const char*, PyObject*) {}>("GetCurrentGKCloudPlayer(text, callback)"),
    function<[] {}>("RequestReviewApp"),
};

static constexpr ScriptMethod arManagerMethods[] = {
    method<"ARManager", "SetDelegate", [](ARManager& m, PyObject* delegate) { m.setDelegate(delegate); }>(
        "SetDelegate(delegate)"),
    method<"ARManager", "InitManager", [](ARManager& m) { return m.initManager(); }>("InitManager"),
    method<"ARManager", "ResetAR", [](ARManager& m, bool first, bool second) { return m.resetAR(first, second); }>(
        "ResetAR(flag1, flag2)"),
    method<"ARManager", "Pause", [](ARManager& m) { m.pause(); }>("Pause"),
    method<"ARManager", "NotiifyRecreateBgSprite", [](ARManager& m) { m.notifyRecreateBgSprite(); }>(
        "NotiifyRecreateBgSprite"),
    method<"ARManager", "GetFeaturesPoints", [](ARManager& m) { return m.getFeaturesPoints(); }>("GetFeaturesPoints"),
    iosMethods[0],
    iosMethods[1],
    iosMethods[2],
};

/// No module offers it on a machine that tracks nothing.
ScriptType cARManager{
    .name = "CARManager",
    .wraps = &scriptTypeOf<ARManager>,
    .methods = arManagerMethods,
    .creator = plainCreator<ARManager>,
};

void makeIosModule() {
    makeScriptModule("C_ios", iosMethods);
}

}  // namespace engine

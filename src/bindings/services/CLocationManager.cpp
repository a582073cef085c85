#include "bindings/services/serviceBindings.h"
#include "services/devices/LocationManager.h"

namespace engine {

static void startUpdates(LocationManager& manager, int, PyObject* callback, Opt<int, 3>, Opt<float, 100.0f>,
                         Opt<float, 10.0f>) {
    manager.startUpdateLocations(callback);
}

static constexpr ScriptMethod locationMethods[] = {
    function<LocationManager::getInstance>("GetInstance"),
    idleMethod<"LocationManager", "Destroy">(),
    method<"LocationManager", "RequestGPSPermission",
           [](LocationManager& m, PyObject* callback, bool) { m.requestGPSPermission(callback); }>(
        "RequestGPSPermission(callback, flag)"),
    method<"LocationManager", "IsGPSEnabled", [](LocationManager& m) { return m.isGPSEnabled(); }>("IsGPSEnabled"),
    method<"LocationManager", "StartUpdateLocations", startUpdates>("StartUpdateLocations(kind, callback)",
                                                                    "accuracyType", "distanceFilter", "minTime"),
    idleMethod<"LocationManager", "StopUpdateLocations">(),
    idleMethod<"LocationManager", "GetAroundSearch", float, float, Opt<int, 1000>, Opt<int, 20>, Opt<PyObject*>>(
        "GetAroundSearch(x, y)", "radius", "rowNum", "callback"),
    idleMethod<"LocationManager", "GetAroundSearchNextPage">(),
    idleMethod<"LocationManager", "SetApiKey(key)", const char*>(),
};

ScriptType cLocationManager{
    .name = "CLocationManager",
    .wraps = &scriptTypeOf<LocationManager>,
    .methods = locationMethods,
};

}  // namespace engine

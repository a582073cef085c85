#pragma once

#include "base/Ref.h"
#include "script/ScriptCallback.h"

namespace engine {

/// Where the player is. This machine doesn't know, and says so at once; no callback is kept.
class LocationManager : public Ref {
public:
    static LocationManager* getInstance() {
        static auto* const instance = new LocationManager;
        return instance;
    }

    static void requestGPSPermission(PyObject* callback) { ScriptCallback::keeping(callback).call("(i)", 1); }
    static bool isGPSEnabled() { return false; }
    static void startUpdateLocations(PyObject* callback) {
        ScriptCallback::keeping(callback).call("(Bfffi)", 0, 0.0, 0.0, 0.0, 0);
    }
};

}  // namespace engine

#include "base/RefPtr.h"
#include "scene/events/Touch.h"
#include "script/ScriptType.h"

namespace engine {

static constexpr ScriptMethod touchMethods[] = {
    method<"Touch", "getID", [](Touch& touch) { return touch.getID(); }>("Index"),
    method<"Touch", "getLocation", [](Touch& touch) { return touch.getLocation(); }>("GetLocation"),
    method<"Touch", "getLocationInView", [](Touch& touch) { return touch.getLocationInView(); }>("GetLocationInView"),
    method<"Touch", "GetPreviousLocation", [](Touch& touch) { return touch.getPreviousLocation(); }>(
        "GetPreviousLocation"),
    method<"Touch", "GetPreviousLocationInView", [](Touch& touch) { return touch.getPreviousLocationInView(); }>(
        "GetPreviousLocationInView"),
    method<"Touch", "GetCurrentForce", [](Touch& touch) { return touch.getCurrentForce(); }>("GetCurrentForce"),
    method<"Touch", "GetMaxForce", [](Touch& touch) { return touch.getMaxForce(); }>("GetMaxForce"),
    method<"Touch", "GetMode", [](Touch& touch) { return touch.getMode(); }>("GetMode"),
};

extern ScriptType cTouch;
ScriptType cTouch{
    .name = "CTouch",
    .wraps = &scriptTypeOf<Touch>,
    .methods = touchMethods,
    .creator = creator<[] { return RefPtr<Touch>::adopt(new Touch); }>(),
    .entrusted = true,
};

}  // namespace engine

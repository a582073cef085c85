#include "bindings/ScriptArea.h"
#include "bindings/services/serviceBindings.h"

namespace engine {

extern ScriptType cAppViewManager, cARManager, cControllerManager, cLocationManager, cPluginAnalytics, cPluginIAP,
    cPluginShare, cScreenShot, cUTF8String, cVideoManager, cVideoRecordManager, cWatchDelegate, cXmlDocument,
    cXmlElement;

ScriptArea servicesArea() {
    static constexpr ScriptType* types[] = {
        &cScreenShot,    &cXmlElement,        &cXmlDocument,    &cUTF8String,         &cPluginIAP,
        &cPluginShare,   &cPluginAnalytics,   &cVideoManager,   &cVideoRecordManager, &cLocationManager,
        &cWatchDelegate, &cControllerManager, &cAppViewManager, &cARManager,
    };
    return {.types = types, .makeModules = makeIosModule};
}

}  // namespace engine

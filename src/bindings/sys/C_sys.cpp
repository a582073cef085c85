#include "bindings/modules/modules.h"
#include "bindings/sys/sysFunctions.h"
#include "script/ScriptModule.h"

namespace engine {

void makeSysModule() {
    for (const auto family :
         {systemFunctions, textFunctions, archiveFunctions, downloadFunctions, networkFunctions, identityFunctions,
          deviceFunctions, engineFunctions, playerServiceFunctions, desktopFunctions}) {
        makeScriptModule("C_sys", family());  // After the first it adds to the module.
    }
}

}  // namespace engine

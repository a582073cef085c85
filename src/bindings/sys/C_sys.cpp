#include <stdexcept>

#include "bindings/modules/modules.h"
#include "bindings/sys/sysFunctions.h"
#include "scene/Director.h"
#include "script/PythonThread.h"
#include "script/ScriptModule.h"

namespace engine {

Director& gameDirector() {
    PythonThread::waitForTurn();
    return *Director::getInstance();
}

GLView& gameWindow() {
    GLView* view = gameDirector().getOpenGLView();
    if (!view) throw std::runtime_error("the game has no window");
    return *view;
}

void makeSysModule() {
    for (const auto family :
         {systemFunctions, textFunctions, fontFunctions, archiveFunctions, downloadFunctions, networkFunctions,
          runningFunctions, windowFunctions, pictureFunctions, qrCodeFunctions, drawStateFunctions,
          sharedMemoryFunctions, deviceFunctions, playerServiceFunctions, notOnDesktopFunctions}) {
        makeScriptModule("C_sys", family());  // After the first it adds to the module.
    }
}

}  // namespace engine

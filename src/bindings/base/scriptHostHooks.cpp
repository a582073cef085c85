#include "script/ScriptHostHooks.h"

#include "bindings/ScriptArea.h"
#include "bindings/base/PythonEngine.h"
#include "bindings/modules/modules.h"
#include "scene/Director.h"
#include "scene/ScriptEngineManager.h"
#include "script/PyOwned.h"
#include "script/scriptErrors.h"

namespace engine {

static void makeModules(int typeGroups) {
    const PyOwned datetime(PyImport_ImportModule("datetime"));
    ReportPyError();
    makeJsonModule();
    ReportPyError();
    makeMarshalModule();
    ReportPyError();
    makeDebugModule();
    ReportPyError();
    makeSysModule();
    ReportPyError();
    makeObjectModule(typeGroups);
    makePublicExModule();
    makeSlotModule();
    ReportPyError();
    makeMathModule();
    ReportPyError();
    makeExtendModule();
    ReportPyError();
    for (const auto area : scriptAreas) {
        if (const auto makeOwnModules = area().makeModules) makeOwnModules();
        ReportPyError();
    }
    ScriptEngineManager::getInstance()->setScriptEngine(PythonEngine::getInstance());
}

const ScriptHostHooks scriptHostHooks{
    .makeModules = makeModules,
    .endGame = [] { Director::getInstance()->end(); },
    .tearDown = [] { Director::getInstance()->reset(); },
    .buildUp = [] { Director::getInstance()->startOver(); },
};

}  // namespace engine

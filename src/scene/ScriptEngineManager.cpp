#include "scene/ScriptEngineManager.h"

#include <utility>

namespace engine {

static ScriptEngineManager* sharedInstance = nullptr;

ScriptEngineManager* ScriptEngineManager::getInstance() {
    if (!sharedInstance) sharedInstance = new ScriptEngineManager;
    return sharedInstance;
}

void ScriptEngineManager::destroyInstance() {
    delete std::exchange(sharedInstance, nullptr);
}

void ScriptEngineManager::setScriptEngine(ScriptEngineProtocol* engine) {
    if (engine != _scriptEngine.get()) _scriptEngine.reset(engine);
}

}  // namespace engine

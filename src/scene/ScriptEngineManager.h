#pragma once

#include <memory>
#include <string>

#include "scene/ScriptEngineProtocol.h"

namespace engine {

/// Holds the script engine, if there is one.
class ScriptEngineManager {
public:
    static ScriptEngineManager* getInstance();
    static void destroyInstance();

    ScriptEngineProtocol* getScriptEngine() const { return _scriptEngine.get(); }
    /// Takes the engine over; the one before it is deleted.
    void setScriptEngine(ScriptEngineProtocol* engine);
    void removeScriptEngine() { _scriptEngine = nullptr; }

private:
    ScriptEngineManager() = default;

    std::unique_ptr<ScriptEngineProtocol> _scriptEngine;
};

}  // namespace engine

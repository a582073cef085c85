#pragma once

#include "scene/ScriptEngineProtocol.h"

namespace engine {

/// Hands events to Python objects: the wrapper of a node has methods such as "OnTouchBegan". A missing one is no error.
class PythonEngine : public ScriptEngineProtocol {
public:
    /// The one engine, which the ScriptEngineManager owns.
    static PythonEngine* getInstance();
    ~PythonEngine() override;

    int getScriptKind() const override { return 1; }
    int sendEvent(const ScriptEvent& event) override;

    bool handleTouchEvent(PyObject* target, const std::string& method, Touch* touch, Event* event,
                          bool wantResult) override;
    bool handleTouchesEvent(PyObject* target, const std::string& method, const std::vector<Touch*>& touches,
                            Event* event) override;
    bool executeFunction(PyObject* target, const std::string& method) override;
    bool executeCallFuncN(PyObject* target, const std::string& method, Node* node) override;
    bool executeFunctionWithString(PyObject* target, const std::string& method, const std::string& text) override;
    bool executeFunctionWithTwoStrings(PyObject* target, const std::string& method, const std::string& first,
                                       const std::string& second) override;
    bool executeFunctionWithTwoInts(PyObject* target, const std::string& method, int first, int second) override;

private:
    PythonEngine() = default;
};

}  // namespace engine

#pragma once

#include <functional>
#include <memory>

#include "actions/ActionInstant.h"
#include "script/ScriptCallback.h"

namespace engine {

/// Calls a function of the engine, or one that a script gave.
class CallFunc : public ActionInstant {
public:
    static CallFunc* create(std::function<void()> function) { return makeAction<CallFunc>(std::move(function)); }
    /// `arguments` is a tuple, or null for none. The interpreter must be held.
    static CallFunc* createWithScript(const ScriptCallback& callback, PyObject* arguments);
    explicit CallFunc(std::function<void()> function) : _function(std::move(function)) {}

    CallFunc* clone() const override;
    /// A call doesn't run backwards.
    CallFunc* reverse() const override { return clone(); }
    void update(float) override { execute(); }
    virtual void execute();
    /// Calls the script with this object before its own arguments; does nothing for a function of the engine.
    void executeWithObject(PyObject* object);

private:
    std::function<void()> _function;
    ScriptCallback _script;
    std::shared_ptr<PyObject> _arguments;  // Copies of the action share them.
};

/// Calls a function with the node that the action runs on.
class CallFuncN : public CallFunc {
public:
    static CallFuncN* create(std::function<void(Node*)> function) { return makeAction<CallFuncN>(std::move(function)); }
    explicit CallFuncN(std::function<void(Node*)> function) : CallFunc(nullptr), _nodeFunction(std::move(function)) {}

    CallFuncN* clone() const override { return create(_nodeFunction); }
    void execute() override {
        if (_nodeFunction) _nodeFunction(_target);
    }

private:
    std::function<void(Node*)> _nodeFunction;
};

}  // namespace engine

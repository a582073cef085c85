#pragma once

#include <functional>

#include "actions/ActionInstant.h"

namespace engine {

/// Calls a function.
class CallFunc : public ActionInstant {
public:
    static CallFunc* create(std::function<void()> function) { return makeAction<CallFunc>(std::move(function)); }
    explicit CallFunc(std::function<void()> function) : _function(std::move(function)) {}

    CallFunc* clone() const override { return create(_function); }
    /// A call doesn't run backwards.
    CallFunc* reverse() const override { return clone(); }
    void update(float) override { execute(); }
    virtual void execute() {
        if (_function) _function();
    }

private:
    std::function<void()> _function;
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

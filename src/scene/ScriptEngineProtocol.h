#pragma once

#include <string>
#include <vector>

#include "base/Ref.h"

namespace engine {

struct Acceleration;
class Event;
class Node;
class Touch;

/// Something that a node's script object may want to hear of.
struct ScriptEvent {
    enum class Type { NODE, MENU, TOUCH, TOUCHES, KEYPAD, ACCELERATION, RESTART = 9 };
    enum NodeAction { ENTER, EXIT, ENTER_TRANSITION_DID_FINISH, EXIT_TRANSITION_DID_START, CLEANUP };

    Type type;
    Node* node = nullptr;
    /// A NodeAction, the phase of a touch (0 began, 1 moved, 2 ended, 3 cancelled), or a key.
    int code = 0;
    Touch* touch = nullptr;
    const std::vector<Touch*>* touches = nullptr;
    Event* event = nullptr;
    const Acceleration* acceleration = nullptr;
};

/// The engine's doorway to script objects.
class ScriptEngineProtocol {
public:
    virtual ~ScriptEngineProtocol() = default;

    /// What nodes remember when they are made: 1 for Python.
    virtual int getScriptKind() const = 0;
    /// The script's answer, 0 when nobody gave one.
    virtual int sendEvent(const ScriptEvent& event) = 0;

    // These call a method of the target by its name, or the target itself when the name is empty.
    virtual bool handleTouchEvent(PyObject* target, const std::string& method, Touch* touch, Event* event,
                                  bool wantResult) = 0;
    virtual bool handleTouchesEvent(PyObject* target, const std::string& method, const std::vector<Touch*>& touches,
                                    Event* event) = 0;
    virtual bool executeFunction(PyObject* target, const std::string& method) = 0;
    /// With the node's script object, if it has one.
    virtual bool executeCallFuncN(PyObject* target, const std::string& method, Node* node) = 0;
    virtual bool executeFunctionWithString(PyObject* target, const std::string& method, const std::string& text) = 0;
    virtual bool executeFunctionWithTwoStrings(PyObject* target, const std::string& method, const std::string& first,
                                               const std::string& second) = 0;
    virtual bool executeFunctionWithTwoInts(PyObject* target, const std::string& method, int first, int second) = 0;
};

}  // namespace engine

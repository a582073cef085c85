#include "bindings/base/PythonEngine.h"

#include <iterator>

#include "base/log.h"
#include "platform/KeyCode.h"
#include "scene/Node.h"
#include "scene/events/Event.h"
#include "scene/events/MotionSample.h"
#include "scene/events/Touch.h"
#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/scriptCalls.h"
#include "script/scriptResults.h"

namespace engine {

static PythonEngine* sharedInstance = nullptr;

PythonEngine* PythonEngine::getInstance() {
    if (!sharedInstance) sharedInstance = new PythonEngine;
    return sharedInstance;
}

PythonEngine::~PythonEngine() {
    sharedInstance = nullptr;
}

/// Calls the method, or the target itself when the name is empty; the answer is 0 unless the script gives another.
template <typename... T>
static bool callMethodOf(PyObject* target, const std::string& method, const char* format, T... values) {
    const PythonHold hold;
    unsigned char answer = 0;
    if (method.empty()) {
        CallPyCallable(target, "B", &answer, format, values...);
    } else {
        CallPyObjectMethod(target, method.c_str(), "B", &answer, format, values...);
    }
    return answer != 0;
}

bool PythonEngine::executeFunction(PyObject* target, const std::string& method) {
    return callMethodOf(target, method, "()");
}

bool PythonEngine::executeCallFuncN(PyObject* target, const std::string& method, Node* node) {
    PyObject* wrapper = node ? node->getPythonObject() : nullptr;
    if (wrapper) return callMethodOf(target, method, "(O)", wrapper);
    logDebugError("Warning: executeCallFuncN has not node");
    return false;
}

bool PythonEngine::executeFunctionWithString(PyObject* target, const std::string& method, const std::string& text) {
    return callMethodOf(target, method, "(s)", text.c_str());
}

bool PythonEngine::executeFunctionWithTwoStrings(PyObject* target, const std::string& method, const std::string& first,
                                                 const std::string& second) {
    return callMethodOf(target, method, "(ss)", first.c_str(), second.c_str());
}

bool PythonEngine::executeFunctionWithTwoInts(PyObject* target, const std::string& method, int first, int second) {
    return callMethodOf(target, method, "(ii)", first, second);
}

bool PythonEngine::handleTouchEvent(PyObject* target, const std::string& method, Touch* touch, Event* event,
                                    bool wantResult) {
    const PythonHold hold;
    const PyOwned touchWrapper(wrapRef(touch)), eventWrapper(wrapRef(event));
    unsigned char answer = 0;
    CallPyObjectMethod(target, method.c_str(), "B", wantResult ? &answer : nullptr, "(OO)", touchWrapper.get(),
                       eventWrapper.get());
    return !wantResult || answer != 0;
}

bool PythonEngine::handleTouchesEvent(PyObject* target, const std::string& method, const std::vector<Touch*>& touches,
                                      Event* event) {
    const PythonHold hold;
    const PyOwned tuple(makeTupleOf(touches)), eventWrapper(wrapRef(event));
    CallPyObjectMethod(target, method.c_str(), "", nullptr, "(OO)", tuple.get(), eventWrapper.get());
    return true;
}

/// Calls the node's own method and gives its answer.
template <typename... T>
static int askNode(PyObject* wrapper, const char* method, const char* format, T... values) {
    int answer = 0;
    CallPyObjectMethod(wrapper, method, "i", &answer, format, values...);
    return answer;
}

/// On devices that have one.
static constexpr int menuKey = 18;

int PythonEngine::sendEvent(const ScriptEvent& event) {
    static constexpr const char* nodeMethods[] = {"OnNodeEnter", "OnNodeExit", "OnNodeEnterTransitionDidFinish",
                                                  "OnNodeExitTransitionDidStart", "OnNodeCleanup"};
    static constexpr const char* touchMethods[] = {"OnTouchBegan", "OnTouchMoved", "OnTouchEnded", "OnTouchCancelled"};
    static constexpr const char* touchesMethods[] = {"OnTouchesBegan", "OnTouchesMoved", "OnTouchesEnded",
                                                     "OnTouchesCancelled"};
    PyObject* wrapper = event.node ? event.node->getPythonObject() : nullptr;
    if (!wrapper) return event.type == ScriptEvent::Type::NODE && event.node;

    const PythonHold hold;
    const PyOwned alive = PyOwned::share(wrapper);  // The script may drop it in the call.
    const auto code = static_cast<size_t>(event.code);
    switch (event.type) {
        case ScriptEvent::Type::NODE:
            if (code < std::size(nodeMethods)) CallPyObjectMethod(wrapper, nodeMethods[code], "", nullptr, "()");
            return 1;
        case ScriptEvent::Type::MENU:
            return askNode(wrapper, "OnMenuClicked", "(i)", event.node->getTag());
        case ScriptEvent::Type::TOUCH:
            if (!event.touch || code >= std::size(touchMethods)) return 0;
            return handleTouchEvent(wrapper, touchMethods[code], event.touch, event.event, code == 0);
        case ScriptEvent::Type::TOUCHES:
            if (!event.touches || event.touches->empty() || code >= std::size(touchesMethods)) return 0;
            return handleTouchesEvent(wrapper, touchesMethods[code], *event.touches, event.event);
        case ScriptEvent::Type::KEYPAD:
            if (event.code != static_cast<int>(KeyCode::BACKSPACE) && event.code != menuKey) return 0;
            return askNode(wrapper, "OnKeypad", "(i)", event.code);
        case ScriptEvent::Type::ACCELERATION:
            if (!event.acceleration) return 0;
            return askNode(wrapper, "OnAcceleration", "(ffff)", event.acceleration->x, event.acceleration->y,
                           event.acceleration->z, event.acceleration->timestamp);
        case ScriptEvent::Type::RESTART:
            break;
    }
    return 0;
}

}  // namespace engine

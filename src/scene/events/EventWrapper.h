#pragma once

#include "scene/events/Event.h"
#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/wrapRef.h"

namespace engine {

/// An event as scripts see it, for the scope of a call; a script may keep it longer. Holds the interpreter.
class EventWrapper {
public:
    explicit EventWrapper(Event* event) : _wrapper(wrapRef(event)) {}
    PyObject* get() const { return _wrapper.get(); }

private:
    const PythonHold _hold;
    const PyOwned _wrapper;
};

}  // namespace engine

#pragma once

#include <string>
#include <utility>

#include "scene/events/Event.h"

namespace engine {

/// A named event of the engine or of a script.
class EventCustom : public Event {
public:
    explicit EventCustom(std::string name) : Event(Type::CUSTOM), _name(std::move(name)) {}
    ~EventCustom() override { setPyUserData(nullptr); }

    const std::string& getEventName() const { return _name; }
    void setUserData(void* data) { _userData = data; }
    void* getUserData() const { return _userData; }
    /// What the scripts' listeners get beside the event. The interpreter must be held.
    void setPyUserData(PyObject* data) {
        if (data) refScriptHooks.addReference(data);
        std::swap(data, _pyUserData);
        if (data) refScriptHooks.dropReference(data);
    }
    PyObject* getPyUserData() const { return _pyUserData; }

private:
    std::string _name;
    void* _userData = nullptr;
    PyObject* _pyUserData = nullptr;
};

}  // namespace engine

#include "scene/events/EventListener.h"

#include "base/DeleteQueue.h"

namespace engine {

void EventListener::release() {
    if (!dropReference()) return;
    _script = ScriptCallback();
    DeleteQueue::getInstance().add(this);
}

}  // namespace engine

#include "base/RefPtr.h"
#include "scene/Node.h"
#include "scene/events/EventTouch.h"
#include "script/ScriptType.h"

namespace engine {

static constexpr ScriptMethod eventMethods[] = {
    method<"Event", "getType", [](Event& event, AnyArguments) { return event.getType(); }>("GetType"),
    method<"Event", "stopPropagation", [](Event& event) { event.stopPropagation(); }>("StopPropagation"),
    method<"Event", "isStopped", [](Event& event) { return event.isStopped(); }>("IsStopped"),
    method<"Event", "getCurrentTarget", [](Event& event) { return event.getCurrentTarget(); }>("GetCurrentTarget"),
};

/// Scripts see all events through this type, not only those of touches.
extern ScriptType cEventTouch;
ScriptType cEventTouch{
    .name = "CEventTouch",
    .wraps = &scriptTypeOf<Event>,
    .methods = eventMethods,
    .creator = creator<[] { return RefPtr<EventTouch>::adopt(new EventTouch(EventTouch::EventCode::BEGAN, {})); }>(),
    .entrusted = true,
};

}  // namespace engine

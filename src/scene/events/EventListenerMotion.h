#pragma once

#include "base/autoreleased.h"
#include "scene/events/EventListener.h"
#include "scene/events/EventMotion.h"

namespace engine {

/// Hears a motion sensor, with the interpreter held. Scripts get the event and the numbers of the sample: x, y and time
/// of an acceleration, x, y, z and time of a gyroscope.
template <typename MotionEvent>
class EventListenerMotion : public EventListener {
public:
    using Sample = std::remove_pointer_t<decltype(std::declval<MotionEvent>().getSample())>;
    using Callback = std::function<void(Sample*, Event*)>;

    static EventListenerMotion* create(Callback callback) {
        return autoreleased(new EventListenerMotion(std::move(callback)));
    }
    bool checkAvailable() const override { return _callback || _script; }
    EventListenerMotion* clone() const override { return create(_callback); }

private:
    explicit EventListenerMotion(Callback callback);
    void onEvent(Event* event) override;
    void callScript(PyObject* event, const Sample& sample) const;

    const Callback _callback;
};
using EventListenerAcceleration = EventListenerMotion<EventAcceleration>;
using EventListenerGyro = EventListenerMotion<EventGyro>;

}  // namespace engine

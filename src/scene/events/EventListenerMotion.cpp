#include "scene/events/EventListenerMotion.h"

#include "scene/events/EventWrapper.h"

namespace engine {

template <>
EventListenerAcceleration::EventListenerMotion(Callback callback)
    : EventListener(Type::ACCELERATION, "__cc_acceleration"), _callback(std::move(callback)) {}
template <>
EventListenerGyro::EventListenerMotion(Callback callback)
    : EventListener(Type::GYRO, "__cc_gyro"), _callback(std::move(callback)) {}

template <>
void EventListenerAcceleration::callScript(PyObject* event, const Sample& sample) const {
    _script.call("(Offd)", event, float(sample.x), float(sample.y), sample.timestamp);
}
template <>
void EventListenerGyro::callScript(PyObject* event, const Sample& sample) const {
    _script.call("(Offfd)", event, float(sample.x), float(sample.y), float(sample.z), sample.timestamp);
}

template <typename MotionEvent>
void EventListenerMotion<MotionEvent>::onEvent(Event* event) {
    const PythonHold hold;
    Sample* sample = static_cast<MotionEvent*>(event)->getSample();
    if (_script) {
        callScript(EventWrapper(event).get(), *sample);
    } else if (_callback) {
        _callback(sample, event);
    }
}

template class EventListenerMotion<EventAcceleration>;
template class EventListenerMotion<EventGyro>;

}  // namespace engine

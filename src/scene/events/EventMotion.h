#pragma once

#include "scene/events/Event.h"
#include "scene/events/MotionSample.h"

namespace engine {

/// A motion sensor has measured. The sender owns the sample.
template <typename Sample, Event::Type type>
class EventMotion : public Event {
public:
    explicit EventMotion(Sample* sample) : Event(type), _sample(sample) {}
    Sample* getSample() const { return _sample; }

private:
    Sample* const _sample;
};
using EventAcceleration = EventMotion<Acceleration, Event::Type::ACCELERATION>;
using EventGyro = EventMotion<Gyro, Event::Type::GYRO>;

}  // namespace engine

#pragma once

#include "base/Ref.h"

namespace engine {

/// What a motion sensor measured at one moment.
struct MotionSample : Ref {
    double x = 0;
    double y = 0;
    double z = 0;
    double timestamp = 0;
};
struct Acceleration : MotionSample {};
struct Gyro : MotionSample {};

}  // namespace engine

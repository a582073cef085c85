#pragma once

#include "base/Ref.h"

namespace engine {

/// One sample of an accelerometer.
struct Acceleration : Ref {
    double x = 0;
    double y = 0;
    double z = 0;
    double timestamp = 0;
};

}  // namespace engine

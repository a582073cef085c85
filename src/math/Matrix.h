#pragma once

#include "base/Ref.h"
#include "math/Mat4.h"

namespace engine {

/// A matrix that scripts hold.
class Matrix : public Ref {
public:
    Mat4 value;
};

}  // namespace engine

#include "math/Size.h"

namespace engine {

bool Size::equals(const Size& other) const {
    return std::abs(width - other.width) < FLOAT_EPSILON && std::abs(height - other.height) < FLOAT_EPSILON;
}

}  // namespace engine

#include "platform/badgeImage.h"

#include <algorithm>
#include <cmath>

namespace engine {

Data badgeImage(int side) {
    if (side <= 0 || side > 16384) return {};
    Data image = Data::allocate(int64_t{side} * side * 4);
    unsigned char* pixel = image.getBytes();
    const double radius = side / 2.0;
    for (int i = 0; pixel && i < side * side; ++i, pixel += 4) {
        const int row = i / side, column = i % side;
        // The edge is one pixel wide.
        const double fromMiddle = std::hypot(column + 0.5 - radius, row + 0.5 - radius);
        const double covered = std::clamp(radius + 0.5 - fromMiddle, 0.0, 1.0);
        std::fill_n(pixel, 3, static_cast<unsigned char>(std::lround(covered * 64)));
        pixel[3] = static_cast<unsigned char>(std::lround(covered * 128));
    }
    return image;
}

}  // namespace engine

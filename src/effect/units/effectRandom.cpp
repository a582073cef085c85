#include "effect/units/effectRandom.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>

namespace engine {

int RandomInRange(int a, int b) {
    static uint32_t state = 0;
    if (state == 0) state = 2491234;
    state = state * 10807 >> 1;
    const int64_t low = std::min(a, b), high = std::max(a, b);
    return static_cast<int>(low + state % (high - low + 1));
}

float randomShare() {
    return static_cast<float>(std::rand()) * 0x1p-31f;
}

}  // namespace engine

#pragma once

namespace engine {

// Scripts put both alignments of a text into one number.
constexpr int horizontalOf(int alignment) {
    return alignment & 0xF;
}
constexpr int verticalOf(int alignment) {
    return alignment >> 4;
}

}  // namespace engine

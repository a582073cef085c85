#pragma once

#include <bit>

#include "map/Cell.h"
#include "script/ScriptType.h"
#include "script/forgivingMethod.h"

// What the two types of "C_map" share. Many of their methods don't raise an error for wrong arguments, but give a fixed
// answer.

namespace engine {

template <>
struct ScriptValueParts<Cell> : PartsInOrder<Cell, int, 2> {
    static std::array<int, 2> split(Cell cell) { return {cell.x, cell.y}; }
};

/// Scripts name a camera by the number of its bit.
inline int cameraMaskOf(int number) {
    return static_cast<int>(1u << (number & 31));
}
/// 9 for a mask without any of the cameras' bits.
inline int cameraNumberOf(int mask) {
    return std::countr_zero(static_cast<unsigned>(mask) | 1u << 9);
}

}  // namespace engine

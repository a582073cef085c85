#pragma once

namespace engine {

// What MarshalWriter and MarshalReader agree on.

/// Values inside each other, the outermost one included.
constexpr int marshalDepth = 5000;
constexpr const char* marshalTooDeep = "object too deeply nested to marshal";

inline bool startsNumber(int character) {
    return character == '-' || (character >= '0' && character <= '9');
}

}  // namespace engine

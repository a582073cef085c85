#pragma once

#include "base/Value.h"

namespace engine {

/// The null value for a key that isn't there, which reads as 0, false or something empty.
inline const Value& valueOf(const ValueMap& map, const std::string& key) {
    const auto found = map.find(key);
    return found == map.end() ? Value::Null : found->second;
}

}  // namespace engine

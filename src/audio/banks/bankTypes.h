#pragma once

#include <cstdint>
#include <string>

namespace engine::wwise {

/// Of a bank, event, bus, parameter, group or value; see GetIDFromString.
using Id = uint32_t;
using PlayingId = uint32_t;
/// Whatever number a script chooses.
using ObjectId = uint32_t;

/// All objects, the global value, or an object at listener 0, as the call has it.
inline constexpr ObjectId NO_OBJECT = ~ObjectId{0};

/// Scripts see these numbers.
enum Result : int {
    DONE = 1,
    NOT_INITIALISED = 2,
    FILE_NOT_FOUND = 3,
    WRONG_FORMAT = 4,
    UNKNOWN = 5,
    ALREADY_LOADED = 69,
};

/// The CRC-32 of the name in small letters.
Id GetIDFromString(const std::string& name);

}  // namespace engine::wwise

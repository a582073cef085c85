#include "audio/banks/bankTypes.h"

#include <zlib.h>

#include "files/lowerCase.h"

namespace engine::wwise {

Id GetIDFromString(const std::string& name) {
    const std::string small = lowerCase(name);
    return static_cast<Id>(crc32_z(0, reinterpret_cast<const Bytef*>(small.data()), small.size()));
}

}  // namespace engine::wwise

#pragma once

#include <cstdint>

namespace engine {

/// One level of a texture's pixels; whoever made it owns them.
struct MipmapInfo {
    const unsigned char* address = nullptr;
    int32_t length = 0;
};

}  // namespace engine

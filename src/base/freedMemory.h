#pragma once

#include <malloc.h>

namespace engine {

/// Graphics drivers take and free megabytes in every frame. Left to itself, malloc hands them back to the system each
/// time, and the next frame pays for every page again. These are the limits it would reach after its first large block.
inline void keepFreedMemory() {
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
}

}  // namespace engine

#pragma once

#include <cstdint>

namespace engine {

/// What is known of the recording to one path.
struct RecordInfo {
    /// One that ended without being saved counts as never recorded, whatever older file is there.
    enum State { NEVER_RECORDED = -1, NOT_YET_SAVED = 0, SAVED = 1 };

    State state = NEVER_RECORDED;
    // In milliseconds since the epoch.
    int64_t startTime = 0;
    int64_t endTime = 0;
};

}  // namespace engine

#pragma once

#include <cstdint>

namespace engine {

/// What is known of the recording to one path.
struct RecordInfo {
    /// OVER also when it couldn't be saved: nobody has to wait for the file any more.
    enum State { NEVER_RECORDED = -1, NOT_YET_SAVED = 0, OVER = 1 };

    State state = NEVER_RECORDED;
    // In milliseconds since the epoch.
    int64_t startTime = 0;
    int64_t endTime = 0;
};

}  // namespace engine

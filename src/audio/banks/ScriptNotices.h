#pragma once

#include <memory>
#include <vector>

#include "audio/banks/WWISE_CB_STRUCT.h"

namespace engine::wwise {

/// Owns the callbacks that wait. The player and the loads know them only weakly, so one that is dropped here is freed
/// at once and never called, even when its call is on its way. Main thread only.
class ScriptNotices {
public:
    using Notice = std::weak_ptr<WWISE_CB_STRUCT>;

    static ScriptNotices& getInstance();

    Notice add(PyObject* callback, PyObject* extra = nullptr);
    /// Calls it at the end of the scheduler's next update, and drops it.
    void send(const Notice& notice, uint32_t subject, uint32_t outcome);
    void drop(const Notice& notice);
    void dropOfPosting(PlayingId playing);
    void clear();

private:
    std::vector<std::shared_ptr<WWISE_CB_STRUCT>> _waiting;
};

}  // namespace engine::wwise

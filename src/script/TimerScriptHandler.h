#pragma once

#include "base/Timer.h"
#include "script/ScriptCallback.h"

namespace engine {

/// A script's timer. It calls back with the target's wrapper and the time, and goes on while the answer is true.
class TimerScriptHandler : public Timer {
public:
    explicit TimerScriptHandler(ScriptCallback callback = {}) : _callback(std::move(callback)) {}

    void trigger(float time) override;
    /// Scripts see a cancelled timer as gone.
    void cancel() override;
    /// Deleted at once, so that what the script gave it goes with it.
    void release() override;

    /// The script lets go of its timer, perhaps from inside the call.
    void scriptRelease();
    bool isReleaseRequested() const { return _releaseRequested; }
    const ScriptCallback& getCallback() const { return _callback; }

private:
    const ScriptCallback _callback;
    bool _inTrigger = false;
    bool _releaseRequested = false;
};

/// As Scheduler::schedule does it for the engine's own functions: a callback that the target has already only gets the
/// new interval, and its timer is returned.
TimerScriptHandler* scheduleScriptHandler(const ScriptCallback& callback, Ref* target, float interval, uint32_t repeat,
                                          float delay, bool paused);
void unscheduleScriptHandler(const ScriptCallback& callback, Ref* target);
bool isScriptHandlerScheduled(const ScriptCallback& callback, Ref* target);

}  // namespace engine

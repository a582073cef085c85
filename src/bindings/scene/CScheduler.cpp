#include "base/Scheduler.h"
#include "script/ScriptType.h"

namespace engine {

/// What the engine itself schedules before all else goes on.
static constexpr int firstScriptPriority = -100000;

static constexpr ScriptMethod schedulerMethods[] = {
    method<"Scheduler", "unscheduleAllWithMinPriority",
           [](Scheduler& scheduler) { scheduler.unscheduleAllWithMinPriority(firstScriptPriority); }>("UnscheduleAll"),
    method<"Scheduler", "getTimeScale", [](Scheduler& scheduler) { return scheduler.getTimeScale(); }>("GetTimeScale"),
    method<"Scheduler", "setTimeScale", [](Scheduler& scheduler, float scale) { scheduler.setTimeScale(scale); }>(
        "SetTimeScale(scale)"),
};

/// Scripts get the engine's scheduler; one that they make themselves stays empty.
extern ScriptType cScheduler;
ScriptType cScheduler{.name = "CScheduler", .wraps = &scriptTypeOf<Scheduler>, .methods = schedulerMethods};

}  // namespace engine

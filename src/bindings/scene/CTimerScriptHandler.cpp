#include "base/RefPtr.h"
#include "script/ScriptType.h"
#include "script/TimerScriptHandler.h"

namespace engine {

using Handler = TimerScriptHandler;

static constexpr ScriptMethod handlerMethods[] = {
    method<"TimerScriptHandler", "getInterval", [](Handler& handler) { return handler.getInterval(); }>("GetInterval"),
    method<"TimerScriptHandler", "setInterval",
           [](Handler& handler, float interval) { handler.setInterval(interval); }>("SetInterval(seconds)"),
    method<"TimerScriptHandler", "Release", [](Handler& handler) { handler.scriptRelease(); }>("Release"),
    method<"TimerScriptHandler", "SetNotTimeScale",
           [](Handler& handler, bool noTimeScale) { handler.setNoTimeScale(noTimeScale); }>(
        "SetNotTimeScale(noTimeScale)"),
    method<"TimerScriptHandler", "SetTimeScale", [](Handler& handler, float scale) { handler.setTimeScale(scale); }>(
        "SetTimeScale(scale)"),
    method<"TimerScriptHandler", "SetNeedCompensateLostTrigger",
           [](Handler& handler, bool compensate) { handler.setCompensateLostTrigger(compensate); }>(
        "SetNeedCompensateLostTrigger(compensate)"),
};

extern ScriptType cTimerScriptHandler;
ScriptType cTimerScriptHandler{
    .name = "CTimerScriptHandler",
    .wraps = &scriptTypeOf<Handler>,
    .methods = handlerMethods,
    .creator = creator<[] { return RefPtr<Handler>::adopt(new Handler); }>(),
    .entrusted = true,
};

}  // namespace engine

#include "bindings/services/serviceBindings.h"
#include "services/WatchDelegate.h"

namespace engine {

static constexpr ScriptMethod watchMethods[] = {
    function<[] { return wrapAnew(WatchDelegate::getInstance(), true); }>("Get"),
    function<WatchDelegate::destroyInstance>("Release"),
    method<"WatchDelegate", "setupThread", [](WatchDelegate& w) { w.setupThread(); }>("SetupThread"),
    method<"WatchDelegate", "getTotalFrames", [](WatchDelegate& w) { return w.getTotalFrames(); }>("GetTotalFrames"),
    method<"WatchDelegate", "setRate", [](WatchDelegate& w, int rate) { w.setRate(rate); }>("SetRate(rate)"),
};

ScriptType cWatchDelegate{
    .name = "CWatchDelegate",
    .wraps = &scriptTypeOf<WatchDelegate>,
    .methods = watchMethods,
    .creator = plainCreator<WatchDelegate>,
};

}  // namespace engine

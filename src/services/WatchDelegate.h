#pragma once

#include "base/Ref.h"
#include "services/WatchTimer.h"

namespace engine {

/// The scripts' handle on the one `WatchTimer`.
class WatchDelegate : public Ref {
public:
    static WatchDelegate* getInstance();
    /// Ends the timer too, but only if getInstance was called since the last time.
    static void destroyInstance();

    void setupThread() { WatchTimer::getInstance().setupThread(); }
    float getTotalFrames() const { return static_cast<float>(WatchTimer::getInstance().getTotal()); }
    void setRate(int rate) { WatchTimer::getInstance().setRate(rate); }
};

}  // namespace engine

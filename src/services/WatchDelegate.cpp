#include "services/WatchDelegate.h"

#include "base/RefPtr.h"

namespace engine {

/// Never destroyed: it would outlive the queue that deletes objects.
static RefPtr<WatchDelegate>& current = *new RefPtr<WatchDelegate>;

WatchDelegate* WatchDelegate::getInstance() {
    if (!current) current = RefPtr<WatchDelegate>::adopt(new WatchDelegate);
    return current;
}

void WatchDelegate::destroyInstance() {
    if (current) WatchTimer::destroyInstance();
    current = nullptr;
}

}  // namespace engine

#include "scene/FinishTarget.h"

#include "scene/Node.h"

namespace engine {

void FinishTarget::reportFinish(Node& node, const std::function<bool()>& isStillOver) {
    const RefPtr<Node> kept = &node;
    if (const auto onFinish = _onFinish) onFinish();
    if (_isAutoRemoveOnFinish && (!isStillOver || isStillOver())) node.removeFromParentAndCleanup(true);
}

}  // namespace engine

#pragma once

#include <functional>

namespace engine {

class Node;

/// What happens when a node that plays something has played it to the end: somebody is told, and it may leave its
/// parent. Such nodes derive from this.
class FinishTarget {
public:
    bool isAutoRemoveOnFinish() const { return _isAutoRemoveOnFinish; }
    void setAutoRemoveOnFinish(bool remove) { _isAutoRemoveOnFinish = remove; }
    /// The target may remove, destroy or reload the node, and set another target.
    void setOnFinish(std::function<void()> target) { _onFinish = std::move(target); }
    bool hasFinishTarget() const { return bool(_onFinish); }

protected:
    /// Calls the target, then removes the node if that is still asked for and `isStillOver`, where given, agrees.
    void reportFinish(Node& node, const std::function<bool()>& isStillOver = {});

private:
    std::function<void()> _onFinish;
    bool _isAutoRemoveOnFinish = false;
};

}  // namespace engine

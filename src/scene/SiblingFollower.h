#pragma once

namespace engine {

/// A node that takes its place and its size from another child of its parent. Who moves or scales all of a parent's
/// children leaves it alone, or both would come in twice.
struct SiblingFollower {
    virtual ~SiblingFollower() = default;
};

}  // namespace engine

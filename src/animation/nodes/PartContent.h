#pragma once

#include <memory>

#include "animation/PartDescription.h"

namespace engine {
class Node;
}
namespace engine::spine {
class SpineAnimation;
}

namespace engine::extension {

/// What the node of a part can do that not every node can. A kind without such a thing does nothing there.
class PartContent {
public:
    static std::unique_ptr<PartContent> of(Node& node, const PartDescription& part);
    virtual ~PartContent() = default;

    // --- What it plays by itself, beside the part's actions ---
    /// An action begins.
    virtual void start() {}
    virtual void stop() {}
    virtual void pause() {}
    virtual void resume() {}
    /// Null for other kinds.
    virtual spine::SpineAnimation* skeleton() const { return nullptr; }

    // --- Looks ---
    virtual void setGrey(bool) {}
    virtual bool isGrey() const { return false; }
    /// From -1 to 1 for an animation sprite, from 0 to 16 for a shader sprite.
    virtual void setLight(float) {}
};

}  // namespace engine::extension

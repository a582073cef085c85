#pragma once

#include "base/RefPtr.h"
#include "math/Rect.h"
#include "scene/Action.h"

namespace engine {

/// Moves a layer so that the followed node stays in the middle of the window; with a rectangle, no farther than the
/// layer reaches.
class Follow : public Action {
public:
    static Follow* create(Node* followed, const Rect& rect = {});
    Follow(Node* followed, const Rect& rect);

    Follow* clone() const override { return create(_followed, _rect); }
    Follow* reverse() const override { return clone(); }
    /// When the followed node has left the scene.
    bool isDone() const override;
    void step(float dt) override;

    bool isBoundarySet() const { return _boundarySet; }

private:
    RefPtr<Node> _followed;
    Rect _rect;
    bool _boundarySet;
    bool _boundaryFullyCovered = false;
    Vec2 _halfScreen;
    // Of the layer's position.
    Vec2 _lowest, _highest;
};

}  // namespace engine

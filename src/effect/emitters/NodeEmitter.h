#pragma once

#include "effect/emitters/CEmitter.h"

namespace engine {

class Node;

/// What the emitters whose units are nodes do alike.
class NodeEmitter : public CEmitter {
protected:
    NodeEmitter(CEffect& owner, const CEmitterRes& resource);

    /// Units that don't stay behind are placed in the effect's own space, unless `inWorld`.
    void Transform(const Vec3& camera, float elapsed, bool isModel, bool inWorld);
    /// Puts a node that is drawn under the effect's transform where its unit is. `base` acts first.
    void placeNode(Node& node, EffectUnit unit, const Mat4& base) const;

private:
    /// From the space in which the units were placed to the effect's.
    Mat4 _toEffect;
};

}  // namespace engine

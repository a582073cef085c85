#pragma once

#include "effect/Effect3D.h"
#include "effect/emitters/NodeEmitter.h"
#include "effect/resources/CGfxEmitterRes.h"

namespace engine {

/// Each unit plays an effect, which is a child of this effect's node.
class CGfxEmitter : public NodeEmitter {
public:
    CGfxEmitter(CEffect& owner, const CGfxEmitterRes& resource)
        : NodeEmitter(owner, resource), _path(resource.m_EffectPath) {
        _pool.allocate(_effects);
    }

private:
    void InitEffectUnit(EffectUnits units) override;
    void ReleaseEffectUnit(EffectUnits units) override;
    void BuildDrawData(const Vec3& camera, float elapsed) override;

    const std::string& _path;
    std::vector<RefPtr<Effect3D>> _effects;  // by unit; null for one that stays empty
};

}  // namespace engine

#pragma once

#include "effect/emitters/CEmitter.h"
#include "effect/resources/CQuadEmitterRes.h"

namespace engine {

class CQuadEmitter : public CEmitter {
public:
    CQuadEmitter(CEffect& owner, const CQuadEmitterRes& resource);
    std::shared_ptr<EffectCommand> createCommand() const override;

private:
    void BuildDrawData(const Vec3& camera, float elapsed) override;

    const CQuadEmitterRes& _quads;
};

}  // namespace engine

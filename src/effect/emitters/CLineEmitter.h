#pragma once

#include "effect/CEffect.h"
#include "effect/emitters/CEmitter.h"
#include "effect/resources/CLineEmitterRes.h"

namespace engine {

/// All of its units cover the effect's line; they differ in width, colour and picture.
class CLineEmitter : public CEmitter {
public:
    CLineEmitter(CEffect& owner, const CLineEmitterRes& resource);
    std::shared_ptr<EffectCommand> createCommand() const override;
    const CEffect::Line& getLine() const { return _owner.getLine(); }

private:
    void BuildDrawData(const Vec3& camera, float elapsed) override;

    const CLineEmitterRes& _lines;
};

}  // namespace engine

#pragma once

#include "effect/resources/CEmitterRes.h"

namespace engine {

/// An emitter whose units are stretched between two points that a script gives.
class CLineEmitterRes : public CEmitterRes {
public:
    CLineEmitterRes(const CEffectRes& owner, int type)
        : CEmitterRes(owner, type, {{&CEmitterRes::m_Texture, "LineEmitter create tex failed %s"}}) {}

    std::unique_ptr<CEmitter> CreateEmitter(CEffect& effect) const override;
    /// From the middle of the line to its edge.
    float getWidth() const;

private:
    void OnLoaded() override { m_WorldSpace = false; }
};

}  // namespace engine

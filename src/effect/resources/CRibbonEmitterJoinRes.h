#pragma once

#include "effect/resources/CRibbonEmitterRes.h"

namespace engine {

/// An emitter that draws one ribbon through all of its units.
class CRibbonEmitterJoinRes : public CRibbonEmitterRes {
public:
    using CRibbonEmitterRes::CRibbonEmitterRes;
    std::unique_ptr<CEmitter> CreateEmitter(CEffect& effect) const override;

    /// A unit this near to the one before it is clear.
    float m_JoinDistSq = 0;

private:
    /// It keeps no trails, so no life is too long.
    void OnLoaded() override {}
};

}  // namespace engine

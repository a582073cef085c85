#include "effect/resources/CRibbonEmitterRes.h"

#include "base/log.h"
#include "effect/emitters/CRibbonEmitter.h"
#include "effect/resources/CEffectRes.h"

namespace engine {

void CRibbonEmitterRes::OnLoaded() {
    if (std::max(m_Life.low, m_Life.high) <= CRibbonEffect2::longestTime * 1000) return;
    logError("ERROR:a trail keeps only its last %d points :%s", CRibbonEffect2::maxPoints,
             m_pEffectRes->getName().c_str());
}

std::unique_ptr<CEmitter> CRibbonEmitterRes::CreateEmitter(CEffect& effect) const {
    return std::make_unique<CRibbonEmitter>(effect, *this);
}

}  // namespace engine

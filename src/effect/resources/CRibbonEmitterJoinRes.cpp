#include "effect/resources/CRibbonEmitterJoinRes.h"

#include "effect/emitters/CRibbonEmitterJoin.h"

namespace engine {

std::unique_ptr<CEmitter> CRibbonEmitterJoinRes::CreateEmitter(CEffect& effect) const {
    return std::make_unique<CRibbonEmitterJoin>(effect, *this);
}

}  // namespace engine

#include "effect/resources/COverlayEmitterRes.h"

#include "effect/emitters/COverlayEmitter.h"

namespace engine {

std::unique_ptr<CEmitter> COverlayEmitterRes::CreateEmitter(CEffect& effect) const {
    return std::make_unique<COverlayEmitter>(effect, *this);
}

}  // namespace engine

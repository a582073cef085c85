#include "effect/resources/CGfxEmitterRes.h"

#include "effect/emitters/CGfxEmitter.h"

namespace engine {

std::unique_ptr<CEmitter> CGfxEmitterRes::CreateEmitter(CEffect& effect) const {
    return std::make_unique<CGfxEmitter>(effect, *this);
}

}  // namespace engine

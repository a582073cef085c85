#include "effect/resources/CLineEmitterRes.h"

#include "effect/emitters/CLineEmitter.h"

namespace engine {

std::unique_ptr<CEmitter> CLineEmitterRes::CreateEmitter(CEffect& effect) const {
    return std::make_unique<CLineEmitter>(effect, *this);
}

float CLineEmitterRes::getWidth() const {
    if (m_SizeW == 0 && !m_Texture.get()) return 1;
    return static_cast<float>(m_SizeW != 0 ? m_SizeW : m_Texture.get()->getPixelsWide()) / m_GridColumns;
}

}  // namespace engine

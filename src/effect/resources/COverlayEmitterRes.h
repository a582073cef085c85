#pragma once

#include "effect/resources/CEmitterRes.h"

namespace engine {

/// An emitter that lays its picture over the model that the effect hangs under.
class COverlayEmitterRes : public CEmitterRes {
public:
    COverlayEmitterRes(const CEffectRes& owner, int type)
        : CEmitterRes(owner, type,
                      {{&CEmitterRes::m_Texture, "OverlayEmitter create tex failed %s"},
                       {&CEmitterRes::m_AlphaCullTexture, "OverlayEmitter create AlphaCullingTex failed %s"}}) {}

    std::unique_ptr<CEmitter> CreateEmitter(CEffect& effect) const override;

    /// The model's normals choose the place in the picture.
    bool m_UseNormals = false;
};

}  // namespace engine

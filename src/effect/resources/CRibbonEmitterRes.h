#pragma once

#include "effect/resources/CEmitterRes.h"

namespace engine {

/// An emitter whose units leave trails.
class CRibbonEmitterRes : public CEmitterRes {
public:
    /// Across what a ribbon is wide. Files may also say 2, which draws nothing.
    enum RibbonMode { ALONG_Y = 0, FACING = 1, FLAT = 3 };

    CRibbonEmitterRes(const CEffectRes& owner, int type)
        : CEmitterRes(owner, type,
                      {{&CEmitterRes::m_Texture, "RibbonEmitter create tex failed %s"},
                       {&CEmitterRes::m_MaskTexture, "RibbonEmitter create mask tex failed %s"}}) {}

    std::unique_ptr<CEmitter> CreateEmitter(CEffect& effect) const override;

    int m_RibbonMode = ALONG_Y;
    /// Swaps the picture's axes.
    int m_TextureMode = 0;
    /// How far old points move along with the effect, from 0 to 1.
    float m_Intensity = 0;
    /// The picture repeats along the ribbon, advancing by the step with each point.
    bool m_Fade = false;
    float m_FadeStep = 0;
    /// A longer jump starts a trail anew.
    float m_BreakDistSq = 64 * 64;
    /// The ribbon doesn't narrow with age.
    bool m_EndFlag = false;

protected:
    void OnLoaded() override;
};

}  // namespace engine

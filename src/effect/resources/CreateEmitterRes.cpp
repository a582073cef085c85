#include "effect/resources/CreateEmitterRes.h"

#include "base/log.h"
#include "effect/resources/CGfxEmitterRes.h"
#include "effect/resources/CLineEmitterRes.h"
#include "effect/resources/CModelEmitterRes.h"
#include "effect/resources/COverlayEmitterRes.h"
#include "effect/resources/CQuadEmitterRes.h"
#include "effect/resources/CRibbonEmitterJoinRes.h"

namespace engine {

/// Such an emitter is read like any other, and shows nothing.
static CEmitterRes* unsupported(const CEffectRes& owner, int type, const char* name,
                                std::initializer_list<CEmitterRes::Picture> pictures = {}) {
    logError("Not support %s yet!", name);
    return new CEmitterRes(owner, type, pictures);
}

static CEmitterRes* create(const CEffectRes& owner, int type) {
    using QuadKind = CEmitterRes::QuadKind;
    switch (type) {
        case FIXED_QUAD_EMITTER:
        case SECOND_FIXED_QUAD_EMITTER:
            return new CQuadEmitterRes(owner, type, QuadKind::FIXED);
        case FACING_QUAD_EMITTER:
        case PARTICLE_EMITTER:
        case SECOND_FACING_QUAD_EMITTER:
            return new CQuadEmitterRes(owner, type, QuadKind::FACING);
        case UPRIGHT_QUAD_EMITTER:
            return new CQuadEmitterRes(owner, type, QuadKind::UPRIGHT);
        case LINE_EMITTER:
            return new CLineEmitterRes(owner, type);
        case RIBBON_EMITTER:
            return new CRibbonEmitterRes(owner, type);
        case RIBBON_JOIN_EMITTER:
            return new CRibbonEmitterJoinRes(owner, type);
        case NESTED_EFFECT_EMITTER:
            return new CGfxEmitterRes(owner, type);
        case MODEL_EMITTER:
            return new CModelEmitterRes(owner, type);
        case OVERLAY_EMITTER:
            return new COverlayEmitterRes(owner, type);
        case TERRAIN_EMITTER:
        case UPRIGHT_TERRAIN_EMITTER:
            return unsupported(owner, type, "Q_TERRAIN_EMITTER || Q_DIRCAMERA_TERRAIN_EMITTER",
                               {{&CEmitterRes::m_Texture, "QuadEmitter create default tex failed %s"},
                                {&CEmitterRes::m_MaskTexture, "TerrainDecalEmitter create mask tex failed %s"}});
        case SMEAR_EMITTER:
            return unsupported(owner, type, "Q_SMEAR_EMITTER");
        case CURVE_EMITTER:
            return unsupported(owner, type, "P_CURVE");
        default:
            logError("注意：遇到不能识别的发射器类型 %d", type);
            return nullptr;
    }
}

RefPtr<CEmitterRes> CreateEmitterRes(const CEffectRes& owner, int type) {
    return RefPtr<CEmitterRes>::adopt(create(owner, type));
}

}  // namespace engine

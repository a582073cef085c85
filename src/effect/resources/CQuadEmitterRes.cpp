#include "effect/resources/CQuadEmitterRes.h"

#include "effect/emitters/CQuadEmitter.h"
#include "math/cross.h"

namespace engine {

CQuadEmitterRes::CQuadEmitterRes(const CEffectRes& owner, int type, QuadKind kind)
    : CEmitterRes(owner, type,
                  {{&CEmitterRes::m_Texture, "QuadEmitter create default tex failed %s"},
                   {&CEmitterRes::m_MaskTexture, "QuadEmitter create mask tex failed %s"},
                   {&CEmitterRes::m_AlphaCullTexture, "QuadEmitter AlphaCullingTex %s not exist"}}) {
    m_QuadKind = kind;
}

void CQuadEmitterRes::SetArea(const std::array<Vec3, 4>& corners) {
    const Vec3 x = (corners[3] - corners[2]) / 2, z = (corners[0] - corners[2]) / 2;
    const Vec3 normal = cross(z.getNormalized(), x.getNormalized());
    m_AreaTransform.setColumn(0, x.x, x.y, x.z, 0);
    m_AreaTransform.setColumn(1, normal.x, normal.y, normal.z, 0);
    m_AreaTransform.setColumn(2, z.x, z.y, z.z, 0);
}

void CQuadEmitterRes::SetSelfRotate(int mode, const ValueRange<float>& angle) {
    m_SelfRotateMode = mode;
    m_SelfRotate = {-angle.low, -angle.high};
}

void CQuadEmitterRes::SetRotateAxis(const Vec3& axis) {
    if (!m_RotateAxis && (axis.x != 0 || axis.z != 0)) m_RotateAxis = axis.getNormalized();
}

void CQuadEmitterRes::OnLoaded() {
    const bool turns = m_SelfRotateMode >= 0;
    if (usesArea() && turns) {
        m_EmitterActions.push_back(
            CEmitterSelfRotateAction{m_AreaTransform, m_SelfRotateMode, m_SelfRotate, isReversed()});
    } else if (usesArea()) {
        m_EmitterActions.push_back(CEmitterInitOrgTransformAction{m_AreaTransform});
    } else if (turns) {
        m_EmitterActions.push_back(CEmitterParticleSelfRotateAction{m_SelfRotate});
        m_UseSpin = true;
    }
}

Vec3 CQuadEmitterRes::getSize() const {
    if (m_SizeW != 0 && m_SizeH != 0) return Vec3(m_SizeW, 1, m_SizeH);
    const Texture2D* texture = m_Texture.get();
    return texture ? Vec3(texture->getPixelsWide(), 1, texture->getPixelsHigh()) : Vec3::ZERO;
}

std::unique_ptr<CEmitter> CQuadEmitterRes::CreateEmitter(CEffect& effect) const {
    return std::make_unique<CQuadEmitter>(effect, *this);
}

}  // namespace engine

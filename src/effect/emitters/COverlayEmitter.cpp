#include "effect/emitters/COverlayEmitter.h"

#include "base/log.h"
#include "effect/Effect3D.h"
#include "model/Sprite3D.h"

namespace engine {

COverlayEmitter::COverlayEmitter(CEffect& owner, const COverlayEmitterRes& resource)
    : CEmitter(owner, resource), _overlay(resource) {
    _pool.allocate(_pool.color);
    // So it is visited, and tells the model how to look, before the model draws.
    owner.getNode().setLocalZOrder(-1);
}

void COverlayEmitter::attachToParent() {
    Sprite3D* model = _owner.getParentSprite();
    if (!model || _owner.getOverlayTarget()) return;
    Texture2D* texture = _overlay.m_Texture.get();
    if (!texture) return logError("overlay tex not exist: %s", _overlay.m_Texture.getPath().c_str());
    if (!_owner.claimOverlay()) return;
    const MeshOverlay overlay{texture, _overlay.m_AlphaCullTexture.get(), _overlay.m_Style.GetBlendFunc(),
                              _overlay.m_UseNormals};
    model->setOverlay(&overlay);
}

Vec4 COverlayEmitter::placementOf(EffectUnit unit) const {
    const int columns = _overlay.m_GridColumns, rows = _overlay.m_GridRows;
    const bool hasCells = columns > 1 || rows > 1;
    const Vec2 scale = hasCells ? Vec2(1.0f / columns, 1.0f / rows) : Vec2(_pool.scale[unit].x, _pool.scale[unit].z);
    Vec2 offset;
    if (!_pool.uvOffset.empty()) {
        offset = _pool.uvOffset[unit];
    } else if (!_pool.texGrid.empty()) {
        const int frame = _pool.texGrid[unit].frame;
        offset = {(frame % columns) * scale.x, (frame / columns) * scale.y};
    }
    return {scale.x, scale.y, offset.x, offset.y};
}

void COverlayEmitter::BuildDrawData(const Vec3&, float) {
    Sprite3D* model = _owner.getOverlayTarget();
    if (!model || IsEmpty()) return;
    const EffectUnit unit = _pool.active.front();
    const Color4F color(_pool.color[unit]);
    const float brightness = _overlay.m_Scale;
    model->setOverlayParams({color.r * brightness, color.g * brightness, color.b * brightness, color.a},
                            placementOf(unit), _pool.alphaCull.empty() ? 0 : _pool.alphaCull[unit]);
}

}  // namespace engine

#include "effect/emitters/CRibbonEmitterJoin.h"

#include <cmath>

#include "effect/CEffect.h"
#include "effect/drawing/RibbonStrip.h"

namespace engine {

void CRibbonEmitterJoin::ReleaseEffectUnit(EffectUnits units) {
    _texturePhase += static_cast<float>(units.size()) * _ribbons.m_FadeStep;
    _texturePhase -= std::trunc(_texturePhase);
}

void CRibbonEmitterJoin::BuildDrawData(const Vec3&, float) {
    placeUnits();
    for (const EffectUnit unit : _pool.active) {
        const Vec3 place = placeOf(unit);
        _bounds.updateMinMax(&place, 1);
    }
}

Vec3 CRibbonEmitterJoin::placeOf(EffectUnit unit) const {
    const Mat4& transform = _ribbons.m_WorldSpace ? Mat4::IDENTITY : _owner.getTransform();
    return pointInWorld(transform, _pool.position[unit], _pool.worldPosition[unit]);
}

void CRibbonEmitterJoin::addRibbonsTo(RibbonStrip& strip) const {
    const size_t count = _pool.active.size();
    if (count < 2) return;
    const auto longestLife = static_cast<float>(std::max({_ribbons.m_Life.low, _ribbons.m_Life.high, 1}));
    Vec3 before = placeOf(_pool.active.front());
    for (size_t i = 0; i < count; ++i) {
        const EffectUnit unit = _pool.active[i];
        const Vec3 place = placeOf(unit);
        Vec2 texCoord(_ribbons.m_Fade ? -(_texturePhase + i * _ribbons.m_FadeStep) : 1 - static_cast<float>(i) / count,
                      0);
        if (!_pool.uvOffset.empty()) texCoord += _pool.uvOffset[unit];
        Color4B color = _pool.color.empty() ? Color4B::WHITE : _pool.color[unit];
        if (_joinDistanceSquared > 0 && place.distanceSquared(before) <= _joinDistanceSquared) color.a = 0;
        strip.addPoint({place, widthOf(unit), std::max(1 - _pool.age[unit] / longestLife, 0.0f), texCoord, color});
        before = place;
    }
    strip.endRibbon();
}

}  // namespace engine

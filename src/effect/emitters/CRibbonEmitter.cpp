#include "effect/emitters/CRibbonEmitter.h"

#include "effect/CEffect.h"
#include "effect/drawing/RibbonStrip.h"

namespace engine {

void CRibbonEmitter::InitEffectUnit(EffectUnits units) {
    for (const EffectUnit unit : units) _trails[unit].emplace(_pool.life[unit] / 1000.0f, _ribbons.m_BreakDistSq);
}

void CRibbonEmitter::ReleaseEffectUnit(EffectUnits units) {
    for (const EffectUnit unit : units) _trails[unit].reset();
}

void CRibbonEmitter::BuildDrawData(const Vec3&, float elapsed) {
    placeUnits();
    for (const EffectUnit unit : _pool.active) {
        CRibbonEffect2& trail = *_trails[unit];
        trail.addPoint(_pool.worldPosition[unit], _pool.position[unit], widthOf(unit), elapsed);
        trail.age(elapsed);
        for (const CRibbonEffect2::Point& point : trail.getPoints()) {
            const Vec3 place = placeOf(unit, point);
            _bounds.updateMinMax(&place, 1);
        }
    }
}

Vec3 CRibbonEmitter::placeOf(EffectUnit unit, const CRibbonEffect2::Point& point) const {
    const Mat4& transform = _ribbons.m_WorldSpace ? _pool.birthTransform[unit] : _owner.getTransform();
    return pointInWorld(transform, point.localPosition, point.worldPosition);
}

void CRibbonEmitter::addRibbonsTo(RibbonStrip& strip) const {
    for (const EffectUnit unit : _pool.active) {
        if (_trails[unit]->getPoints().size() > 1) addTrailTo(strip, unit);
    }
}

void CRibbonEmitter::addTrailTo(RibbonStrip& strip, EffectUnit unit) const {
    const CRibbonEffect2& trail = *_trails[unit];
    // A trail without a colour is next to invisible, and files rely on that.
    const Color4B color = _pool.color.empty() ? Color4B(1, 1, 1, 1) : _pool.color[unit];
    const float first = trail.getPoints().front().index, last = trail.getPointCounter() - 1;
    for (const CRibbonEffect2::Point& point : trail.getPoints()) {
        const float along =
            _ribbons.m_Fade ? -point.index * _ribbons.m_FadeStep : 1 - (point.index - first) / (last - first);
        strip.addPoint(
            {placeOf(unit, point), point.width, point.remainingLife / trail.getPointLife(), {along, 0}, color});
    }
    if (_pool.texGrid.empty()) return strip.endRibbon();
    const float row = _pool.texGrid[unit].frame, rows = static_cast<float>(_ribbons.m_GridRows);
    strip.endRibbon(row / rows, (row + 1) / rows);
}

}  // namespace engine

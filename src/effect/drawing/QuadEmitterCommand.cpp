#include "effect/drawing/QuadEmitterCommand.h"

#include <cmath>

#include "effect/units/unitTransforms.h"

namespace engine {

static uint32_t featuresOf(const CEmitter& emitter) {
    using enum EffectShaderCache::Feature;
    const CEmitterRes& resource = emitter.getResource();
    uint32_t features = 0;
    if (!emitter.getPool().worldTransform.empty()) features |= TRANSFORM_4_3;
    if (resource.m_MaskTexture.get()) features |= MASK_TEX;
    if (resource.m_LockMode == CEmitterRes::LOCK_MASK) features |= TRANSFORM_4_3_LOCKMASK | LOCK_MASK;
    if (resource.m_LockMode == CEmitterRes::LOCK_TEXTURE) features |= TRANSFORM_4_3_LOCKMASK | LOCK_TEX;
    if (resource.m_PremultipliedBlend) features |= PREMULTIPLIED_BLEND;
    if (resource.isReversed()) features |= Z_REVERSED;
    return features;
}

QuadEmitterCommand::QuadEmitterCommand(const CEmitter& emitter) : QuadsCommand(emitter, featuresOf(emitter)) {}

void QuadEmitterCommand::placeCorners(std::span<Quad> quads, const Mat4&) const {
    for (size_t i = 0; i < quads.size(); ++i) {
        const EffectUnit unit = _pool.active[i];
        const float spin = _pool.spin.empty() ? 0 : _pool.spin[unit];
        if (_pool.worldTransform.empty()) {
            placeFacing(quads[i], unit, spin);
        } else {
            placeTransformed(quads[i], unit);
        }
        for (Vertex& vertex : quads[i]) vertex.rotation = spin;
    }
}

void QuadEmitterCommand::placeFacing(Quad& quad, EffectUnit unit, float spin) const {
    const Vec3 place = _pool.worldPosition[unit], size = _pool.worldSize[unit];
    const Vec2 turn = spin == 0 ? Vec2(1, 0) : Vec2(std::cos(spin), std::sin(spin));
    const Vec2 right = turn * size.x, up = Vec2(-turn.y, turn.x) * size.z;
    for (size_t i = 0; i < quad.size(); ++i) {
        quad[i].place = place;
        quad[i].corner = right * corners[i].x + up * corners[i].y;
    }
}

void QuadEmitterCommand::placeTransformed(Quad& quad, EffectUnit unit) const {
    for (size_t i = 0; i < quad.size(); ++i) {
        quad[i].place = transformedPoint(_pool.worldTransform[unit], {corners[i].x, 0, corners[i].y});
    }
}

}  // namespace engine

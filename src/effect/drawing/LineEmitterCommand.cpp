#include "effect/drawing/LineEmitterCommand.h"

#include "effect/emitters/CLineEmitter.h"

namespace engine {

LineEmitterCommand::LineEmitterCommand(const CLineEmitter& emitter)
    : QuadsCommand(emitter, EffectShaderCache::TRANSFORM_4_3), _emitter(emitter) {}

/// The direction in the world that the camera sees at a right angle to `along`.
static Vec3 acrossOnScreen(Vec3 along, const Mat4& view) {
    view.transformVector(&along);
    Vec3 across = Vec3(-along.y, along.x, 0).getNormalized();
    view.getTransposed().transformVector(&across);
    return across;
}

void LineEmitterCommand::placeCorners(std::span<Quad> quads, const Mat4& view) const {
    const auto& [start, end] = _emitter.getLine();
    const Vec3 across = acrossOnScreen(end - start, view);
    for (size_t i = 0; i < quads.size(); ++i) {
        const Vec3 side = across * _pool.worldSize[_pool.active[i]].x;
        for (size_t k = 0; k < std::size(corners); ++k)
            quads[i][k].place = (corners[k].y > 0 ? start : end) + side * corners[k].x;
    }
}

}  // namespace engine

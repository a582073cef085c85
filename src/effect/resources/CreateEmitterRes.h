#pragma once

#include "effect/resources/CEmitterRes.h"

namespace engine {

/// The numbers by which files name the kinds of emitters.
enum EmitterType {
    FIXED_QUAD_EMITTER = 1,
    FACING_QUAD_EMITTER,
    PARTICLE_EMITTER,
    MODEL_EMITTER,
    TERRAIN_EMITTER,
    UPRIGHT_QUAD_EMITTER,
    LINE_EMITTER,
    SMEAR_EMITTER,
    UPRIGHT_TERRAIN_EMITTER,
    RIBBON_EMITTER,
    CURVE_EMITTER,
    OVERLAY_EMITTER,
    SECOND_FIXED_QUAD_EMITTER,
    NESTED_EFFECT_EMITTER,
    RIBBON_JOIN_EMITTER,
    SECOND_FACING_QUAD_EMITTER,
};

/// Null, with a log line, for an unknown type.
RefPtr<CEmitterRes> CreateEmitterRes(const CEffectRes& owner, int type);

}  // namespace engine

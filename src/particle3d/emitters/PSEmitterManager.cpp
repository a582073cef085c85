#include "particle3d/emitters/PSBoxEmitter.h"
#include "particle3d/emitters/PSCircleEmitter.h"
#include "particle3d/emitters/PSLineEmitter.h"
#include "particle3d/emitters/PSMeshSurfaceEmitter.h"
#include "particle3d/emitters/PSPointEmitter.h"
#include "particle3d/emitters/PSPositionEmitter.h"
#include "particle3d/emitters/PSSlaveEmitter.h"
#include "particle3d/emitters/PSSphereSurfaceEmitter.h"
#include "particle3d/script/PSManager.h"

namespace engine {

using EmitterKeyword = PSKeyword<PSEmitter>;

static const char* setEmits(PSEmitter& emitter, const PSValues& words) {
    constexpr auto expected = "visual_particle, emitter_particle or technique_particle, and a name";
    if (words.size() != 2) return expected;
    emitter.emitsName = words[1];
    return readWord(words[0], emitter.emitsType) ? nullptr : expected;
}

static constexpr EmitterKeyword commonEmitterKeywords[] = {
    keyword<&PSEmitter::setEnabled>("enabled"),
    keyword<&PSEmitter::position>("position"),
    keyword<&PSEmitter::keepLocal>("keep_local"),
    keyword<setEmits>("emits"),
    keyword<&PSEmitter::emissionRate>("emission_rate"),
    keyword<&PSEmitter::forceEmission>("force_emission"),
    keyword<&PSEmitter::duration>("duration"),
    keyword<&PSEmitter::repeatDelay>("repeat_delay"),
    keyword<&PSEmitter::setParticleDirection>("direction"),
    keyword<&PSEmitter::autoDirection>("auto_direction"),
    keyword<&PSEmitter::angle>("angle"),
    keyword<&PSEmitter::velocity>("velocity"),
    keyword<&PSEmitter::timeToLive>("time_to_live"),
    keyword<&PSEmitter::mass>("mass"),
    keyword<&PSEmitter::allDimensions>("all_particle_dimensions"),
    keyword<&PSEmitter::particleWidth>("particle_width"),
    keyword<&PSEmitter::particleHeight>("particle_height"),
    keyword<&PSEmitter::particleDepth>("particle_depth"),
    keyword<&PSEmitter::particleOrientation>("orientation"),
    keyword<[](PSEmitter& e, const Quaternion& q) { e.orientationRange.setStart(q); }>("start_orientation_range",
                                                                                       "range_start_orientation"),
    keyword<[](PSEmitter& e, const Quaternion& q) { e.orientationRange.setEnd(q); }>("end_orientation_range",
                                                                                     "range_end_orientation"),
    keyword<&PSEmitter::particleColour>("colour"),
    keyword<[](PSEmitter& e, const Vec4& colour) { e.colourRange.setStart(colour); }>("start_colour_range"),
    keyword<[](PSEmitter& e, const Vec4& colour) { e.colourRange.setEnd(colour); }>("end_colour_range"),
    keyword<&PSEmitter::textureCoords>("texture_coords"),
    keyword<[](PSEmitter& e, uint16_t cell) { e.textureCoordsRange.setStart(cell); }>("start_texture_coords_range",
                                                                                      "start_texture_coords"),
    keyword<[](PSEmitter& e, uint16_t cell) { e.textureCoordsRange.setEnd(cell); }>("end_texture_coords_range",
                                                                                    "end_texture_coords"),
};

static constexpr EmitterKeyword boxEmitterKeywords[] = {
    keyword<&PSBoxEmitter::width>("box_width", "box_em_width"),
    keyword<&PSBoxEmitter::height>("box_height", "box_em_height"),
    keyword<&PSBoxEmitter::depth>("box_depth", "box_em_depth"),
};

/// Further values don't spoil this one.
static const char* setNormal(PSCircleEmitter& emitter, const PSValues& values) {
    float normal[3];
    if (!readReals(values, normal)) return "3 numbers";
    emitter.setNormal(Vec3(normal));
    return nullptr;
}

static constexpr EmitterKeyword circleKeywords[] = {
    keyword<&PSCircleEmitter::radius>("radius", "circle_em_radius"),
    keyword<&PSCircleEmitter::step>("step", "circle_em_step"),
    keyword<&PSCircleEmitter::startAngle>("circle_em_angle"),
    keyword<&PSCircleEmitter::random>("emit_random", "circle_em_random"),
    keyword<setNormal>("normal", "circle_em_normal"),
};

static constexpr EmitterKeyword lineEmitterKeywords[] = {
    keyword<&PSLineEmitter::end>("end", "line_em_end"),
    keyword<&PSLineEmitter::minIncrement>("min_increment", "line_em_min_increment"),
    keyword<&PSLineEmitter::maxIncrement>("max_increment", "line_em_max_increment"),
    keyword<&PSLineEmitter::maxDeviation>("max_deviation", "line_em_max_deviation"),
};

static constexpr EmitterKeyword meshSurfaceKeywords[] = {
    keyword<&PSMeshSurfaceEmitter::meshName>("mesh_name", "mesh_surface_mesh_name"),
    keyword<&PSMeshSurfaceEmitter::distribution>("mesh_surface_distribution"),
};

static constexpr EmitterKeyword positionEmitterKeywords[] = {
    keyword<&PSPositionEmitter::addPosition>("add_position"),
    keyword<&PSPositionEmitter::randomized>("random_position"),
};

static constexpr EmitterKeyword slaveKeywords[] = {
    keyword<&PSSlaveEmitter::masterTechniqueName>("master_technique_name"),
    keyword<&PSSlaveEmitter::masterEmitterName>("master_emitter_name"),
};

static constexpr EmitterKeyword sphereSurfaceKeywords[] = {
    keyword<&PSSphereSurfaceEmitter::radius>("radius", "sphere_surface_em_radius"),
};

static constexpr PSEmitterManager::Kind emitterKinds[] = {
    PSEmitterManager::kind<PSBoxEmitter>("Box", boxEmitterKeywords),
    PSEmitterManager::kind<PSCircleEmitter>("Circle", circleKeywords),
    PSEmitterManager::kind<PSLineEmitter>("Line", lineEmitterKeywords),
    PSEmitterManager::kind<PSMeshSurfaceEmitter>("MeshSurface", meshSurfaceKeywords),
    PSEmitterManager::kind<PSPointEmitter>("Point"),
    PSEmitterManager::kind<PSPositionEmitter>("Position", positionEmitterKeywords),
    PSEmitterManager::kind<PSSlaveEmitter>("Slave", slaveKeywords),
    PSEmitterManager::kind<PSSphereSurfaceEmitter>("SphereSurface", sphereSurfaceKeywords),
};

template <>
const PSEmitterManager& PSEmitterManager::getInstance() {
    static constexpr PSEmitterManager manager(emitterKinds, commonEmitterKeywords);
    return manager;
}

}  // namespace engine

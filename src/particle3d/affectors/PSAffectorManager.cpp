#include "particle3d/affectors/colliders/PSBoxCollider.h"
#include "particle3d/affectors/colliders/PSParticle3DInterParticleCollider.h"
#include "particle3d/affectors/colliders/PSPlaneCollider.h"
#include "particle3d/affectors/colliders/PSSphereCollider.h"
#include "particle3d/affectors/forces/PSForceFieldAffector.h"
#include "particle3d/affectors/forces/PSGravityAffector.h"
#include "particle3d/affectors/forces/PSJetAffector.h"
#include "particle3d/affectors/forces/PSLinearForceAffector.h"
#include "particle3d/affectors/forces/PSScaleVelocityAffector.h"
#include "particle3d/affectors/forces/PSSineForceAffector.h"
#include "particle3d/affectors/forces/PSVortexAffector.h"
#include "particle3d/affectors/looks/PSColorAffector.h"
#include "particle3d/affectors/looks/PSGeometryRotator.h"
#include "particle3d/affectors/looks/PSScaleAffector.h"
#include "particle3d/affectors/looks/PSTextureAnimator.h"
#include "particle3d/affectors/looks/PSTextureRotator.h"
#include "particle3d/affectors/steering/PSAlignAffector.h"
#include "particle3d/affectors/steering/PSCollisionAvoidanceAffector.h"
#include "particle3d/affectors/steering/PSFlockCenteringAffector.h"
#include "particle3d/affectors/steering/PSLineAffector.h"
#include "particle3d/affectors/steering/PSParticleFollower.h"
#include "particle3d/affectors/steering/PSPathFollower.h"
#include "particle3d/affectors/steering/PSRandomiser.h"
#include "particle3d/affectors/steering/PSVelocityMatchingAffector.h"
#include "particle3d/script/PSManager.h"

namespace engine {

using AffectorKeyword = PSKeyword<PSAffector>;

static void excludeEmitters(PSAffector& affector, const PSValues& names) {
    for (const std::string& name : names) affector.addExcludedEmitter(name);
}

static constexpr AffectorKeyword commonAffectorKeywords[] = {
    keyword<&PSAffector::enabled>("enabled"),    keyword<&PSAffector::position>("position"),
    keyword<&PSAffector::mass>("mass_affector"), keyword<&PSAffector::affectSpecialisation>("affect_specialisation"),
    keyword<excludeEmitters>("exclude_emitter"),
};

// --- Forces ---

static constexpr AffectorKeyword forceKeywords[] = {
    keyword<&PSBaseForceAffector::forceVector>("force_vector", "force_aff_vector"),
    keyword<&PSBaseForceAffector::forceApplication>("force_application", "force_aff_application"),
};
static constexpr AffectorKeyword sineForceKeywords[] = {
    keyword<&PSSineForceAffector::setFrequencyMin>("min_frequency", "sinef_aff_frequency_min"),
    keyword<&PSSineForceAffector::setFrequencyMax>("max_frequency", "sinef_aff_frequency_max"),
};
static constexpr AffectorKeyword gravityKeywords[] = {keyword<&PSGravityAffector::gravity>("gravity")};
static constexpr AffectorKeyword jetKeywords[] = {
    keyword<&PSJetAffector::acceleration>("acceleration", "jet_aff_accel")};
static constexpr AffectorKeyword vortexKeywords[] = {
    keyword<&PSVortexAffector::rotationVector>("rotation_axis", "vortex_aff_vector"),
    keyword<&PSVortexAffector::rotationSpeed>("rotation_speed", "vortex_aff_speed"),
};
static constexpr AffectorKeyword scaleVelocityKeywords[] = {
    keyword<&PSScaleVelocityAffector::scaleVelocity>("velocity_scale"),
    keyword<&PSScaleVelocityAffector::sinceStartSystem>("since_start_system"),
    keyword<&PSScaleVelocityAffector::stopAtFlip>("stop_at_flip"),
};
static constexpr AffectorKeyword forceFieldKeywords[] = {
    keyword<[](PSForceFieldAffector& a, PSForceField::ForceFieldType type) { a.forceField.forceFieldType = type; }>(
        "forcefield_type"),
    keyword<[](PSForceFieldAffector& a, const Vec3& size) { a.forceField.worldSize = size; }>("worldsize"),
    keyword<[](PSForceFieldAffector& a, uint16_t count) { a.forceField.octaves = count; }>("octaves"),
    keyword<[](PSForceFieldAffector& a, float value) { a.forceField.frequency = value; }>("frequency"),
    keyword<[](PSForceFieldAffector& a, float value) { a.forceField.amplitude = value; }>("amplitude"),
    keyword<[](PSForceFieldAffector& a, float value) { a.forceField.persistence = value; }>("persistence"),
    keyword<&PSForceFieldAffector::delta>("delta"),
    keyword<&PSForceFieldAffector::forceScale>("force"),
    keyword<&PSForceFieldAffector::ignoreNegativeX>("ignore_negative_x"),
    keyword<&PSForceFieldAffector::ignoreNegativeY>("ignore_negative_y"),
    keyword<&PSForceFieldAffector::ignoreNegativeZ>("ignore_negative_z"),
    keyword<&PSForceFieldAffector::setMovement>("movement"),
    keyword<&PSForceFieldAffector::setMovementFrequency>("movement_frequency"),
};

// --- Colliders ---

static constexpr AffectorKeyword colliderKeywords[] = {
    keyword<&PSBaseCollider::friction>("friction", "collision_friction"),
    keyword<&PSBaseCollider::bouncyness>("bouncyness", "collision_bouncyness"),
    keyword<&PSBaseCollider::intersectionType>("intersection", "collision_intersection"),
    keyword<&PSBaseCollider::collisionType>("collision_type"),
};
static constexpr AffectorKeyword boxColliderKeywords[] = {
    keyword<&PSBoxCollider::width>("box_width", "box_collider_width"),
    keyword<&PSBoxCollider::height>("box_height", "box_collider_height"),
    keyword<&PSBoxCollider::depth>("box_depth", "box_collider_depth"),
    keyword<&PSBoxCollider::innerCollision>("inner_collision"),
};
static constexpr AffectorKeyword sphereKeywords[] = {
    keyword<&PSSphereCollider::radius>("radius", "sphere_collider_radius"),
    keyword<&PSSphereCollider::innerCollision>("inner_collision"),
};
static constexpr AffectorKeyword planeKeywords[] = {
    keyword<&PSPlaneCollider::normal>("normal", "plane_collider_normal")};
static constexpr AffectorKeyword interParticleKeywords[] = {
    keyword<&PSParticle3DInterParticleCollider::adjustment>("adjustment", "ip_adjustment"),
    keyword<&PSParticle3DInterParticleCollider::collisionResponse>("collision_response", "ip_collision_response"),
};

// --- Looks ---

/// An alpha that is left out is 0.
static const char* addTimeColour(PSColorAffector& affector, const PSValues& values) {
    constexpr auto expected = "a time, red, green, blue and alpha";
    if (values.size() != 4 && values.size() != 5) return expected;
    float numbers[5];
    readRealsOrZeros(values, numbers);
    affector.addColor(numbers[0], Vec4(numbers + 1));
    return std::ranges::all_of(values, isNumber) ? nullptr : expected;
}

static constexpr AffectorKeyword colourKeywords[] = {
    keyword<addTimeColour>("time_colour", "colour_aff_time_colour"),
    keyword<&PSColorAffector::colorOperation>("colour_operation"),
};
static constexpr AffectorKeyword scaleAffectorKeywords[] = {
    keyword<&PSScaleAffector::scaleXYZ>("xyz_scale"),
    keyword<&PSScaleAffector::scaleX>("x_scale"),
    keyword<&PSScaleAffector::scaleY>("y_scale"),
    keyword<&PSScaleAffector::scaleZ>("z_scale"),
    keyword<&PSScaleAffector::sinceStartSystem>("since_start_system"),
};
static constexpr AffectorKeyword textureAnimatorKeywords[] = {
    keyword<&PSTextureAnimator::animationTimeStep>("time_step", "time_step_animation"),
    keyword<&PSTextureAnimator::textureCoordsStart>("start_texture_coords_range", "texture_coords_start"),
    keyword<&PSTextureAnimator::textureCoordsEnd>("end_texture_coords_range", "texture_coords_end"),
    keyword<&PSTextureAnimator::textureAnimationType>("texture_animation_type"),
    keyword<&PSTextureAnimator::startRandom>("texture_start_random"),
};
static constexpr AffectorKeyword textureRotatorKeywords[] = {
    keyword<&PSTextureRotator::useOwnRotationSpeed>("use_own_rotation", "tex_rot_use_own_rotation"),
    keyword<&PSTextureRotator::rotationSpeed>("rotation_speed", "tex_rot_speed"),
    keyword<&PSTextureRotator::rotation>("rotation", "tex_rot_rotation"),
};
static constexpr AffectorKeyword geometryRotatorKeywords[] = {
    keyword<&PSGeometryRotator::useOwnRotationSpeed>("use_own_rotation", "geom_rot_use_own_rotation"),
    keyword<&PSGeometryRotator::rotationSpeed>("rotation_speed", "geom_rot_rotation_speed"),
    keyword<&PSGeometryRotator::rotationAxis>("rotation_axis", "geom_rot_axis"),
};

// --- Steering ---

static constexpr AffectorKeyword alignKeywords[] = {keyword<&PSAlignAffector::resize>("resize", "align_aff_resize")};
static constexpr AffectorKeyword avoidanceKeywords[] = {
    keyword<&PSCollisionAvoidanceAffector::radius>("avoidance_radius")};
static constexpr AffectorKeyword velocityMatchingKeywords[] = {
    keyword<&PSVelocityMatchingAffector::radius>("radius", "velocity_matching_radius"),
};
static constexpr AffectorKeyword lineAffectorKeywords[] = {
    keyword<&PSLineAffector::maxDeviation>("max_deviation", "line_aff_max_deviation"),
    keyword<&PSLineAffector::timeStep>("time_step", "line_aff_time_step"),
    keyword<&PSLineAffector::end>("end", "line_aff_end"),
    keyword<&PSLineAffector::drift>("drift", "line_aff_drift"),
};
static constexpr AffectorKeyword followerKeywords[] = {
    keyword<&PSParticleFollower::minDistance>("min_distance", "follower_min_distance"),
    keyword<&PSParticleFollower::maxDistance>("max_distance", "follower_max_distance"),
};
static constexpr AffectorKeyword pathKeywords[] = {keyword<&PSPathFollower::addPoint>("path_follower_point")};
static constexpr AffectorKeyword randomiserKeywords[] = {
    keyword<&PSRandomiser::maxDeviationX>("max_deviation_x", "rand_aff_max_deviation_x"),
    keyword<&PSRandomiser::maxDeviationY>("max_deviation_y", "rand_aff_max_deviation_y"),
    keyword<&PSRandomiser::maxDeviationZ>("max_deviation_z", "rand_aff_max_deviation_z"),
    keyword<&PSRandomiser::setTimeStep>("time_step", "rand_aff_time_step"),
    keyword<&PSRandomiser::randomDirection>("use_direction", "rand_aff_direction"),
};

static constexpr PSAffectorManager::Kind affectorKinds[] = {
    PSAffectorManager::kind<PSAlignAffector>("Align", alignKeywords),
    PSAffectorManager::kind<PSBoxCollider>("BoxCollider", boxColliderKeywords, colliderKeywords),
    PSAffectorManager::kind<PSCollisionAvoidanceAffector>("CollisionAvoidance", avoidanceKeywords),
    PSAffectorManager::kind<PSColorAffector>("Colour", colourKeywords),
    PSAffectorManager::kind<PSFlockCenteringAffector>("FlockCentering"),
    PSAffectorManager::kind<PSForceFieldAffector>("ForceField", forceFieldKeywords),
    PSAffectorManager::kind<PSGeometryRotator>("GeometryRotator", geometryRotatorKeywords),
    PSAffectorManager::kind<PSGravityAffector>("Gravity", gravityKeywords),
    PSAffectorManager::kind<PSParticle3DInterParticleCollider>("InterParticleCollider", interParticleKeywords),
    PSAffectorManager::kind<PSJetAffector>("Jet", jetKeywords),
    PSAffectorManager::kind<PSLineAffector>("Line", lineAffectorKeywords),
    PSAffectorManager::kind<PSLinearForceAffector>("LinearForce", forceKeywords),
    PSAffectorManager::kind<PSParticleFollower>("ParticleFollower", followerKeywords),
    PSAffectorManager::kind<PSPathFollower>("PathFollower", pathKeywords),
    PSAffectorManager::kind<PSPlaneCollider>("PlaneCollider", planeKeywords, colliderKeywords),
    PSAffectorManager::kind<PSRandomiser>("Randomiser", randomiserKeywords),
    PSAffectorManager::kind<PSScaleAffector>("Scale", scaleAffectorKeywords),
    PSAffectorManager::kind<PSScaleVelocityAffector>("ScaleVelocity", scaleVelocityKeywords),
    PSAffectorManager::kind<PSSineForceAffector>("SineForce", sineForceKeywords, forceKeywords),
    PSAffectorManager::kind<PSSphereCollider>("SphereCollider", sphereKeywords, colliderKeywords),
    PSAffectorManager::kind<PSTextureAnimator>("TextureAnimator", textureAnimatorKeywords),
    PSAffectorManager::kind<PSTextureRotator>("TextureRotator", textureRotatorKeywords),
    PSAffectorManager::kind<PSVelocityMatchingAffector>("VelocityMatching", velocityMatchingKeywords),
    PSAffectorManager::kind<PSVortexAffector>("Vortex", vortexKeywords),
};

template <>
const PSAffectorManager& PSAffectorManager::getInstance() {
    static constexpr PSAffectorManager manager(affectorKinds, commonAffectorKeywords);
    return manager;
}

}  // namespace engine

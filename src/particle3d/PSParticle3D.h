#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "particle3d/Particle3D.h"
#include "particle3d/behaviours/PSBehaviour.h"
#include "particle3d/script/PSWords.h"

namespace engine {

class PSEmitter;
class PSTechnique;

/// No particle is ever of the last two types.
enum PSParticleType : uint8_t { PT_VISUAL, PT_TECHNIQUE, PT_EMITTER, PT_AFFECTOR, PT_SYSTEM };
inline PSWords wordsOf(PSParticleType) {
    return {"visual_particle", "technique_particle", "emitter_particle", "affector_particle", "system_particle"};
}

/// What befell a particle in this step.
enum PSEventFlag : uint8_t { PEF_EXPIRED = 1, PEF_EMITTED = 2, PEF_COLLIDED = 4 };

/// A particle of a scripted system. The record stays in its place as long as the system is there, and serves one
/// particle after the other. Times are seconds, angles radians.
struct PSParticle3D : Particle3D {
    static constexpr int noVisualData = -1;

    // What every step reads comes first.
    /// Speed and heading in one, in units a second.
    Vec3 direction;
    float timeToLive = 10;
    float totalTimeToLive = 10;
    /// The share of its life that lies behind it.
    float timeFraction = 0;
    /// About the axis of view.
    float zRotation = 0;
    uint16_t textureCoordsCurrent = 0;
    uint8_t eventFlags = 0;
    PSParticleType particleType = PT_VISUAL;
    bool freezed = false;
    bool ownDimensions = false;
    bool textureAnimationDirectionUp = true;
    /// Belongs to the same system.
    PSEmitter* parentEmitter = nullptr;
    std::vector<std::unique_ptr<PSBehaviour>> behaviours;
    float radius = 0.87f;

    Vec4 emissionColor = Vec4::ONE;
    Quaternion emissionOrientation;
    Vec3 emissionPosition;
    /// Without the speed.
    Vec3 emissionDirection;
    float emissionVelocity = 0;
    float emissionScaledDirectionLength = 0;
    Vec3 rotationAxis{0, 0, 1};
    float rotationSpeed = 0;
    float zRotationSpeed = 0;
    float mass = 1;
    float textureAnimationTimeStep = 0.1f;
    float textureAnimationTimeStepCount = 0;
    /// Which of its renderer's trails or beams it has.
    int visualData = noVisualData;
    /// Tells the particles apart that have had this record.
    uint32_t life = 0;
    // What a particle of that type carries. Its system owns them.
    PSEmitter* carriedEmitter = nullptr;
    PSTechnique* carriedTechnique = nullptr;

    /// A 0 leaves that side as it is.
    void setOwnDimensions(const Vec3& size) {
        ownDimensions = true;
        if (size.x != 0) width = size.x;
        if (size.y != 0) height = size.y;
        if (size.z != 0) depth = size.z;
        calculateBoundingSphereRadius();
    }
    void calculateBoundingSphereRadius() { radius = 0.5f * std::max({width, height, depth}); }
    float calculateVelocity() const {
        const float atEmission = emissionScaledDirectionLength != 0 ? emissionScaledDirectionLength : 1;
        return emissionVelocity * direction.length() / atEmission;
    }
    float getAge() const { return totalTimeToLive - timeToLive; }

    void initForEmission() {
        ++life;
        timeFraction = textureAnimationTimeStepCount = 0;
        eventFlags = PEF_EMITTED;
        freezed = ownDimensions = false;
        textureAnimationDirectionUp = true;
        visualData = noVisualData;
        for (const auto& behaviour : behaviours) behaviour->initParticleForEmission(*this);
    }
    void initForExpiration(float dt) {
        eventFlags |= PEF_EXPIRED;
        for (const auto& behaviour : behaviours) behaviour->initParticleForExpiration(*this, dt);
    }
    void process(float dt) {
        if (totalTimeToLive != 0) timeFraction = getAge() / totalTimeToLive;
        for (const auto& behaviour : behaviours) behaviour->updateBehaviour(*this, dt);
    }
};

}  // namespace engine

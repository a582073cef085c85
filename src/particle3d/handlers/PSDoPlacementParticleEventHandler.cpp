#include "particle3d/handlers/PSDoPlacementParticleEventHandler.h"

#include "particle3d/emitters/PSEmitter.h"

namespace engine {

void PSDoPlacementParticleEventHandler::handle(PSTechnique& technique, PSParticle3D* particle, float) {
    if (!particle) return;
    _forceEmitter = technique.findPart(&PSTechnique::getEmitter, forceEmitterName);
    if (!_forceEmitter) return;
    _baseParticle = particle;
    listenTo(_forceEmitter->technique);
    _forceEmitter->technique->forceEmission(*_forceEmitter, numberOfParticles);
    listenTo(nullptr);
}

void PSDoPlacementParticleEventHandler::particleEmitted(PSTechnique&, PSParticle3D& particle) {
    if (particle.parentEmitter != _forceEmitter) return;
    inheritMotion(*_baseParticle, particle);
    const bool bothVisual = particle.particleType == PT_VISUAL && _baseParticle->particleType == PT_VISUAL;
    if (bothVisual) inheritLooks(*_baseParticle, particle);
}

void PSDoPlacementParticleEventHandler::inheritMotion(const PSParticle3D& base, PSParticle3D& particle) const {
    if (inheritPosition) particle.position = particle.emissionPosition = base.position;
    if (inheritDirection) {
        particle.direction = particle.emissionDirection = base.direction;
        particle.emissionVelocity = base.emissionVelocity;
        particle.emissionScaledDirectionLength = base.emissionScaledDirectionLength;
    }
    if (inheritTimeToLive) {
        particle.timeToLive = base.timeToLive;
        particle.totalTimeToLive = base.totalTimeToLive;
        particle.timeFraction = base.timeFraction;
    }
    if (inheritMass) particle.mass = base.mass;
}

void PSDoPlacementParticleEventHandler::inheritLooks(const PSParticle3D& base, PSParticle3D& particle) const {
    if (inheritOrientation) {
        particle.orientation = base.orientation;
        particle.emissionOrientation = base.emissionOrientation;
    }
    if (inheritTextureCoordinate) {
        particle.textureAnimationTimeStep = base.textureAnimationTimeStep;
        particle.textureAnimationTimeStepCount = base.textureAnimationTimeStepCount;
        particle.textureCoordsCurrent = base.textureCoordsCurrent;
        particle.textureAnimationDirectionUp = base.textureAnimationDirectionUp;
    }
    if (inheritColour) {
        particle.color = base.color;
        particle.emissionColor = base.emissionColor;
    }
    if (inheritParticleWidth) particle.setOwnDimensions({base.width, 0, 0});
    if (inheritParticleHeight) particle.setOwnDimensions({0, base.height, 0});
    if (inheritParticleDepth) particle.setOwnDimensions({0, 0, base.depth});
}

}  // namespace engine

#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Takes particles through the cells of their picture.
class PSTextureAnimator : public PSAffector {
public:
    enum TextureAnimationType { LOOP, UP_DOWN, RANDOM };
    friend PSWords wordsOf(TextureAnimationType) { return {"loop", "up_down", "random"}; }

    TextureAnimationType textureAnimationType = LOOP;
    uint16_t textureCoordsStart = 0;
    uint16_t textureCoordsEnd = 0;
    bool startRandom = true;
    /// Seconds, the same beat for all. Without one, each particle goes through the cells once in its life.
    std::optional<float> animationTimeStep;

    void initParticle(PSParticle3D& particle) override {
        particle.textureCoordsCurrent = startRandom ? randomCell() : textureCoordsStart;
        if (animationTimeStep) return;
        const int span = textureCoordsEnd - textureCoordsStart;
        const int steps = textureAnimationType == LOOP ? span + 1 : textureAnimationType == UP_DOWN ? 2 * span + 1 : 1;
        particle.textureAnimationTimeStep = particle.timeToLive / (steps != 0 ? steps : 1);
    }
    void preUpdate(float dt) override { _isBeat = animationTimeStep && ps::tick(_timeCount, dt, *animationTimeStep); }
    void affectParticle(PSParticle3D& particle, float dt) override {
        const bool due = animationTimeStep
                             ? _isBeat
                             : ps::tick(particle.textureAnimationTimeStepCount, dt, particle.textureAnimationTimeStep);
        if (due) particle.textureCoordsCurrent = nextCell(particle);
    }

private:
    uint16_t randomCell() const { return ps::randomIndex(textureCoordsStart, textureCoordsEnd); }
    uint16_t nextCell(PSParticle3D& particle) const {
        const uint16_t cell = particle.textureCoordsCurrent;
        if (textureAnimationType == RANDOM) return randomCell();
        if (textureAnimationType == LOOP) return cell >= textureCoordsEnd ? textureCoordsStart : cell + 1;
        if (textureCoordsStart == textureCoordsEnd) return textureCoordsStart;
        bool& up = particle.textureAnimationDirectionUp;
        up = up ? cell < textureCoordsEnd : cell <= textureCoordsStart;
        return up ? cell + 1 : cell - 1;
    }

    float _timeCount = 0;
    bool _isBeat = false;
};

}  // namespace engine

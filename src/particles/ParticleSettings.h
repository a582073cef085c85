#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Value.h"
#include "math/BlendFunc.h"
#include "math/Color.h"
#include "math/Vec2.h"

namespace engine {

/// A moment of a particle's life with the colour and size that it reaches then.
struct ParticleFrame {
    Color4F color{};
    Color4F colorVar{};
    float size = 0;  // -1 keeps the size before.
    float sizeVar = 0;
    float lifeTimeIndex = 0;  // Seconds since birth, or a part of the life from 0 to 1.
    float lifeTimeVarianceIndex = 0;
    float sizeFactor = 1;
    bool hasColor = false;
    bool hasSize = false;
    int syncFlags = 0;
};

/// How particles move: the settings that may change while an effect runs.
struct ParticleMovement {
    bool rotationIsDir = false;

    // In gravity mode.
    Vec2 gravity;
    float speed = 0, speedVar = 0;
    float radialAccel = 0, radialAccelVar = 0;
    float tangentialAccel = 0, tangentialAccelVar = 0;

    // In radius mode.
    float startRadius = 0, startRadiusVar = 0;
    float endRadius = 0, endRadiusVar = 0;  // -1 keeps the radius.
    float rotatePerSecond = 0, rotatePerSecondVar = 0;
};

/// What a particle effect's file says. Times are in seconds, lengths in points, angles in degrees; a value named ...Var
/// is how far each particle may differ from the one before it.
struct ParticleSettings : ParticleMovement {
    enum EmitterMode { GRAVITY, RADIUS };

    int totalParticles = 0;
    float duration = 0;  // -1: for ever.
    float emissionRate = 0;
    float life = 0, lifeVar = 0;
    float angle = 0, angleVar = 0;
    Vec2 posVar;
    BlendFunc blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;

    float startSize = 0, startSizeVar = 0;
    float endSize = 0, endSizeVar = 0;  // -1 keeps the size at birth.
    float startSizeFactor = 1, finishSizeFactor = 1;
    float particleScaleX = 1, particleScaleY = 1;

    Color4F startColor{}, startColorVar{};
    Color4F endColor{}, endColorVar{};
    // Channels that change by one common chance: 4 red, 2 green, 1 blue.
    int startSyncColorFlags = 0, finishSyncColorFlags = 0;

    float startSpin = 0, startSpinVar = 0;
    float endSpin = 0, endSpinVar = 0;
    bool hasRotationEnd = true;
    float rotationSpeed = 0;  // In place of the end spin, unless 0.

    int emitterMode = GRAVITY;

    /// The picture is cut into cells that each particle shows one after the other, `uvLoopNum` times in its life.
    int textureUNum = 1, textureVNum = 1;
    int uvLoopNum = 1;
    /// With the emission rate that keeps so many alive. No more than a file may ask for.
    void setTotalParticles(int total);
    int texFrameCount() const { return textureUNum * textureVNum; }

    std::vector<ParticleFrame> frames;  // By their moments.
    bool useFrameLifeInPercent = false;

    /// From an effect's property list; false when it can't be one.
    bool read(const ValueMap& dictionary);

private:
    void readColors(const ValueMap& dictionary);
    void readMovement(const ValueMap& dictionary);
    void readFrames(const ValueMap& frames);
    void fillMissingFrameValues();
};

}  // namespace engine

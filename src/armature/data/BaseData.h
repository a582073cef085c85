#pragma once

#include "base/Ref.h"
#include "math/Color.h"

namespace engine::armature {

/// A transform of the plane with an optional colour: a bone's rest pose, a key frame, the place of a skin.
/// Angles are radians; a counterclockwise turn by t is `skewY` = t and `skewX` = -t.
class BaseData : public Ref {
public:
    virtual void copyFrom(const BaseData& other);
    /// Becomes the change between the two. With `limitSkew` a turn goes the short way round.
    void setDifference(const BaseData& from, const BaseData& to, bool limitSkew);
    void setColor(const Color4B& color);
    /// The low byte of each channel.
    Color4B getColor() const;

    float x = 0;
    float y = 0;
    int zOrder = 0;
    float skewX = 0;
    float skewY = 0;
    float scaleX = 1;
    float scaleY = 1;
    /// Extra full turns on the way to this key frame.
    float rotationTurns = 0;
    bool hasColor = false;
    int alpha = 255;
    int red = 255;
    int green = 255;
    int blue = 255;
};

}  // namespace engine::armature

#pragma once

#include "scene/BaseLight.h"

// The four kinds of light.

namespace engine {

struct LightSet;

/// A light that models can take.
class ModelLight : public BaseLight {
public:
    virtual void addTo(LightSet& set) const = 0;
    void enableShadow(bool enabled) override;

protected:
    /// Its colour times its intensity.
    Vec3 getShine() const;
};

/// It shines along its own negative z axis.
class AimedLight : public ModelLight {
public:
    /// In the parent's space.
    void setDirection(const Vec3& direction);
    Vec3 getDirection() const;
    Vec3 getDirectionInWorld() const;
};

class AmbientLight : public ModelLight {
public:
    static AmbientLight* create(const Color3B& color);
    void addTo(LightSet& set) const override;
};

class DirectionLight : public AimedLight {
public:
    static DirectionLight* create(const Vec3& direction, const Color3B& color);
    ~DirectionLight() override;

    void addTo(LightSet& set) const override;
    void enableShadow(bool enabled) override;
    void onEnter() override;

protected:
    void onLeave() override;
};

class PointLight : public ModelLight {
public:
    static PointLight* create(const Vec3& position, const Color3B& color, float range);
    void addTo(LightSet& set) const override;

    float range = 0;
};

class SpotLight : public AimedLight {
public:
    static SpotLight* create(const Vec3& direction, const Vec3& position, const Color3B& color, float innerAngle,
                             float outerAngle, float range);
    void addTo(LightSet& set) const override;

    /// It has no shadows either, but doesn't say so.
    void enableShadow(bool enabled) override { BaseLight::enableShadow(enabled); }

    // In radians, from its direction: the light fades between the two.
    void setInnerAngle(float angle);
    void setOuterAngle(float angle);

    float range = 0;

private:
    float _innerCosine = 1;
    float _outerCosine = 1;
};

}  // namespace engine

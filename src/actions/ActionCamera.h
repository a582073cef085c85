#pragma once

#include <cfloat>

#include "actions/ActionInterval.h"
#include "math/Vec3.h"

namespace engine {

/// Turns a node about its anchor point, so that it looks as it would from another eye. The node keeps that additional
/// transform when the action ends.
class ActionCamera : public ActionInterval {
public:
    using ActionInterval::ActionInterval;

    void setEye(const Vec3& eye);
    void setCenter(const Vec3& center);
    void setUp(const Vec3& up);
    /// Back to the plain view, without telling the node.
    void restore();

    ActionCamera* clone() const override { return makeAction<ActionCamera>(); }
    ActionInterval* reverse() const override;

protected:
    void applyLookAt();

    Vec3 _center;
    Vec3 _eye{0, 0, FLT_EPSILON};  // So near that only its direction counts.
    Vec3 _up{0, 1, 0};
};

/// Leads the eye over a sphere. Angles are in degrees: "Z" from the z axis, "X" about it. A first value that is not a
/// number is taken from where the eye is at the first start.
class OrbitCamera : public ActionCamera {
public:
    struct Sweep {
        float from, by;
        float at(float time) const { return from + by * time; }
    };

    static OrbitCamera* create(float duration, float radius, float deltaRadius, float angleZ, float deltaAngleZ,
                               float angleX, float deltaAngleX) {
        return makeAction<OrbitCamera>(duration, Sweep{radius, deltaRadius}, Sweep{angleZ, deltaAngleZ},
                                       Sweep{angleX, deltaAngleX});
    }
    OrbitCamera(float duration, Sweep radius, Sweep zenith, Sweep azimuth)
        : ActionCamera(duration), _radius(radius), _zenith(zenith), _azimuth(azimuth) {}

    /// Of the eye about the centre: the radius in units of FLT_EPSILON, zenith and azimuth in radians.
    Vec3 computeSphericalCoordinates() const;
    OrbitCamera* clone() const override { return makeAction<OrbitCamera>(_duration, _radius, _zenith, _azimuth); }
    void startWithTarget(Node* target) override;
    void update(float time) override;

private:
    Sweep _radius, _zenith, _azimuth;
};

}  // namespace engine

#pragma once

#include <cstdint>

#include "base/Ref.h"
#include "math/Vec2.h"

namespace engine {

/// One finger or pointer contact, from its first point to its last.
class Touch : public Ref {
public:
    int getID() const { return _id; }
    // In view coordinates, y counting downwards.
    Vec2 getLocationInView() const { return _point; }
    Vec2 getPreviousLocationInView() const { return _previousPoint; }
    Vec2 getStartLocationInView() const { return _startPoint; }
    // In GL coordinates.
    Vec2 getLocation() const;
    Vec2 getPreviousLocation() const;
    Vec2 getStartLocation() const;
    Vec2 getDelta() const;

    float getCurrentForce() const { return _currentForce; }
    float getMaxForce() const { return _maxForce; }
    uint8_t getMode() const { return _mode; }
    void setMode(uint8_t mode) { _mode = mode; }
    void setTouchInfo(int id, float x, float y, float force = 0, float maxForce = 0);

private:
    int _id = 0;
    bool _startPointCaptured = false;
    Vec2 _startPoint, _point, _previousPoint;
    float _currentForce = 0, _maxForce = 0;
    uint8_t _mode = 0;
};

}  // namespace engine

#pragma once

#include "sprites/Sprite.h"

namespace engine {

class Camera;

/// A sprite in a 3D scene that turns to the camera, about its anchor point. What hangs on it turns along.
class BillBoard : public Sprite {
public:
    enum Mode : int { VIEW_POINT_ORIENTED, VIEW_PLANE_ORIENTED };

    static BillBoard* create(Mode mode);
    // Null when there is no such picture.
    static BillBoard* create(const std::string& file, Mode mode);
    static BillBoard* createWithTexture(Texture2D* texture, Mode mode);

    Mode getMode() const { return _mode; }
    void setMode(Mode mode);
    /// It turns in every frame, rather than after it or the camera has moved.
    void setIsUpdateIntensive(bool intensive) { _intensive = intensive; }
    /// It turns about this axis of the world alone, which is its up. Zero frees it.
    void setFixAxis(const Vec3& axis);
    /// `withChildren` lets its answer count for what hangs on it. A negative radius comes from its size.
    void enableCheckBoundingSphereVisible(bool enabled, bool withChildren = false, float radius = -1);

    void updateBillboards() override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

private:
    explicit BillBoard(Mode mode) : _mode(mode) {}

    void turnTo(const Camera& camera, const Mat4& unturned);
    bool isInView(Camera& camera) const;

    Mode _mode;
    Vec3 _fixedAxis;
    bool _intensive = false;
    bool _checksSphere = false;
    bool _checksForChildren = false;
    float _radius = -1;
};

}  // namespace engine

#pragma once

#include <array>
#include <vector>

#include "math/Vec4.h"
#include "scene/Node.h"

namespace engine {

class AABB;
class CameraBackgroundBrush;
namespace experimental {
class FrameBuffer;
}

/// A view of the scene. It draws the nodes whose camera mask shares a bit with its flag; cameras draw one after the
/// other in their order.
class Camera : public Node {
public:
    /// Where cameras draw, from the lower left corner of their target.
    struct Viewport {
        float left = 0, bottom = 0, width = 1, height = 1;
    };

    /// Shows what the Director's projection shows.
    static Camera* create();
    static Camera* createPerspective(float fieldOfView, float aspect, float near, float far);
    static Camera* createOrthographic(float left, float right, float bottom, float top, float near, float far);
    /// The camera drawing the scene at this moment, or null.
    static Camera* getVisitingCamera() { return _visitingCamera; }
    static void setVisitingCamera(Camera* camera) { _visitingCamera = camera; }
    /// Where cameras without a frame buffer draw, in pixels.
    static const Viewport& getDefaultViewport();
    static void setDefaultViewport(const Viewport& viewport);

    bool initDefault();
    bool initPerspective(float fieldOfView, float aspect, float near, float far);
    bool initOrthographic(float left, float right, float bottom, float top, float near, float far);
    void setProjectionMatrix(const Mat4& projection);
    const Mat4& getProjectionMatrix() const { return _projection; }
    float getNearPlane() const { return _near; }
    float getFarPlane() const { return _far; }

    unsigned short getCameraFlag() const { return _cameraFlag; }
    void setCameraFlag(unsigned short flag) { _cameraFlag = flag; }
    signed char getOrder() const { return _order; }
    void setOrder(signed char order);
    /// Null draws into the window.
    void setFrameBuffer(experimental::FrameBuffer* frameBuffer);
    experimental::FrameBuffer* getFrameBuffer() const { return _frameBuffer; }
    /// What the scene sorts its cameras by: frame buffers first.
    int getRenderOrder() const;
    bool isDepthTest() const { return _depthTest; }
    void setDepthTest(bool depthTest) { _depthTest = depthTest; }
    bool isClearDepthBeforeRender() const { return _clearDepthBeforeRender; }
    void setClearDepthBeforeRender(bool clear) { _clearDepthBeforeRender = clear; }

    virtual void lookAt(const Vec3& target, const Vec3& up = {0, 1, 0});
    /// Brings the view up to date with the camera's place.
    const Mat4& getViewMatrix();
    const Mat4& getCachedViewMatrix() const { return _view; }
    const Mat4& getCachedWorldMatrix() const { return _world; }
    const Mat4& getViewProjectionMatrix();
    const Mat4& getViewProjectionMatrixCached(bool clearDirty);
    bool isViewChanged() const { return _viewChanged; }
    bool isViewProjectionDirty() const { return _viewProjectionDirty; }
    void clearViewChanged() { _viewChanged = false; }

    /// Sorts transparent things: larger keys are farther away.
    uint32_t getViewDepthKey(const Mat4& modelView) const;
    bool isVisibleInFrustum(const AABB& box);
    bool isSphereVisibleInFrustum(const Vec3& center, float radius);

    /// From the world to the window, in points from the lower left corner; z is the depth from 0 to 1. `fast` takes the
    /// matrices as the last frame left them.
    Vec3 project(const Vec3& world, bool fast = false);
    Vec3 unproject(const Size& viewport, const Vec3& screen, bool fast = false);

    /// In fractions of the frame buffer; without one, most cameras draw into the default viewport.
    void setViewport(const Viewport& viewport) { _viewport = viewport; }
    /// Makes the camera's target and viewport current; restore() puts the former ones back. Such pairs nest: a
    /// scene that a script has captured is drawn within the frame's first camera, which may be its own.
    void apply();
    void restore();
    void applyViewport();
    void restoreViewport();
    /// Paints behind everything that the camera sees. Null takes it away.
    void setBackgroundBrush(CameraBackgroundBrush* brush);
    /// Readies the target, which is current: clears the frame buffer and paints the background.
    void clearBackground();

    void onEnter() override;
    /// Leaves one scene's list of cameras for another's, or for none.
    void setScene(Scene* scene);

protected:
    Camera();
    ~Camera() override;

    void onLeave() override { setScene(nullptr); }
    virtual Viewport getViewportInPixels() const;
    /// The viewport within a target of this size.
    Viewport getPartOf(const Size& target) const;

private:
    void updateFrustum();

    static Camera* _visitingCamera;

    Mat4 _projection;
    Mat4 _view;
    Mat4 _world;
    Mat4 _viewProjection;
    std::array<Vec4, 6> _frustum;  // Planes that look inwards.
    bool _frustumDirty = true;
    bool _viewChanged = true;
    bool _viewProjectionDirty = true;
    bool _depthTest = false;
    bool _clearDepthBeforeRender = false;
    signed char _order = -1;
    unsigned short _cameraFlag = 1;
    float _near = 0, _far = 0;
    RefPtr<experimental::FrameBuffer> _frameBuffer;
    RefPtr<CameraBackgroundBrush> _backgroundBrush;
    Viewport _viewport;
    std::vector<std::array<int, 4>> _savedViewports;
    Scene* _scene = nullptr;  // While the camera is in its list.
};

}  // namespace engine

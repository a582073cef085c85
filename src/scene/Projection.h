#pragma once

#include "base/RefPtr.h"
#include "math/Size.h"
#include "math/Vec2.h"
#include "scene/TransformStack.h"

namespace engine {

class GLView;

/// How scenes lie in the window: the matrices that they are drawn with, the projection, and their sizes in points.
class Projection {
public:
    /// The window, or null.
    GLView* getOpenGLView() const { return _view; }

    // --- Matrices ---
    enum MatrixStack { MATRIX_STACK_MODELVIEW, MATRIX_STACK_PROJECTION, MATRIX_STACK_TEXTURE };
    void initMatrixStack();
    void pushMatrix(MatrixStack kind) { _matrices[kind].push(); }
    /// Pushes this one, which must stay until it is popped: nothing is copied.
    void pushMatrix(MatrixStack kind, const Mat4& matrix) { _matrices[kind].push(matrix); }
    void popMatrix(MatrixStack kind) { _matrices[kind].pop(); }
    void loadMatrix(MatrixStack kind, const Mat4& matrix) { _matrices[kind].load(matrix); }
    void loadIdentityMatrix(MatrixStack kind) { _matrices[kind].load(Mat4::IDENTITY); }
    void multiplyMatrix(MatrixStack kind, const Mat4& matrix) { _matrices[kind].multiply(matrix); }
    const Mat4& getMatrix(MatrixStack kind) const { return _matrices[kind].top(); }

    // --- The projection ---
    /// Any other number leaves the matrices to the caller.
    enum Kind { PROJECTION_2D, PROJECTION_3D };
    void setProjection(int kind);
    int getProjection() const { return _kind; }
    /// How far the eye is from the scene in the 3D projection.
    float getZEye() const { return _winSize.height / 1.1566f; }
    void setViewport();

    // --- Sizes, in points ---
    const Size& getWinSize() const { return _winSize; }
    void setWinSize(const Size& size) { _winSize = size; }
    Size getWinSizeInPixels() const { return _winSize * _contentScaleFactor; }
    Size getVisibleSize() const;
    Vec2 getVisibleOrigin() const;
    /// Sizes are divided by it: anything but a positive number is ignored.
    void setContentScaleFactor(float factor) {
        if (factor > 0) _contentScaleFactor = factor;
    }
    float getContentScaleFactor() const { return _contentScaleFactor; }
    /// Between window points, y counting downwards, and GL points.
    Vec2 convertToGL(const Vec2& point) const;
    Vec2 convertToUI(const Vec2& point) const;

protected:
    Projection();
    ~Projection();
    virtual void onProjectionChanged() = 0;
    /// What a new game begins with.
    void initProjection();

    RefPtr<GLView> _view;

private:
    int _kind = PROJECTION_2D;
    TransformStack _matrices[3];
    Size _winSize;
    float _contentScaleFactor = 1;
};

}  // namespace engine

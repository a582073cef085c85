#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "base/Vector.h"
#include "math/Mat4.h"
#include "math/Size.h"
#include "math/Vec2.h"

namespace engine {

class ActionManager;
class EventDispatcher;
class GLView;
class Renderer;
class Scene;
class Scheduler;

/// Owns the frame's machinery and runs it: one mainLoop() a frame.
class Director : public Ref {
public:
    static Director* getInstance();

    // --- What the frame runs on ---
    Scheduler* getScheduler() const { return _scheduler; }
    ActionManager* getActionManager() const { return _actionManager; }
    EventDispatcher* getEventDispatcher() const { return _eventDispatcher; }
    Renderer* getRenderer() const { return _renderer.get(); }
    GLView* getOpenGLView() const { return _view; }
    void setOpenGLView(GLView* view);

    // --- The frame ---
    void mainLoop();
    void drawScene();
    float getDeltaTime() const { return _deltaTime; }
    unsigned getTotalFrames() const { return _totalFrames; }
    void startAnimation();
    void stopAnimation() { _invalid = true; }
    /// Closes the game at the next frame.
    void end() { _purgeRequested = true; }

    /// Each room registers how it cleans up when a game ends or starts over. Lower orders run first.
    static void addResetStep(int order, std::function<void()> step);
    void reset();

    // --- Scenes: the one on top of the stack runs from the next frame on ---
    void runWithScene(Scene* scene);
    void pushScene(Scene* scene);
    void replaceScene(Scene* scene);
    void popScene();
    Scene* getRunningScene() const { return _runningScene; }

    // --- Matrices and projection ---
    enum MatrixStack { MATRIX_STACK_MODELVIEW, MATRIX_STACK_PROJECTION, MATRIX_STACK_TEXTURE };
    void initMatrixStack();
    void pushMatrix(int kind) { _matrices[kind].push_back(_matrices[kind].back()); }
    void popMatrix(int kind) { _matrices[kind].pop_back(); }
    void loadMatrix(int kind, const Mat4& matrix) { _matrices[kind].back() = matrix; }
    void loadIdentityMatrix(int kind) { _matrices[kind].back() = Mat4::IDENTITY; }
    void multiplyMatrix(int kind, const Mat4& matrix) { _matrices[kind].back().multiply(matrix); }
    const Mat4& getMatrix(int kind) const { return _matrices[kind].back(); }

    enum Projection { PROJECTION_2D, PROJECTION_3D };
    void setProjection(int projection);
    int getProjection() const { return _projection; }
    /// How far the eye is from the scene in the 3D projection.
    float getZEye() const { return _winSize.height / 1.1566f; }
    void setDepthTest(bool on);

    /// In points.
    const Size& getWinSize() const { return _winSize; }
    void setWinSize(const Size& size) { _winSize = size; }
    /// Between window points, y counting downwards, and GL points.
    Vec2 convertToGL(const Vec2& point) const;
    Vec2 convertToUI(const Vec2& point) const;

private:
    Director();
    void setNextScene();

    RefPtr<Scheduler> _scheduler;
    RefPtr<ActionManager> _actionManager;
    RefPtr<EventDispatcher> _eventDispatcher;
    std::unique_ptr<Renderer> _renderer;
    RefPtr<GLView> _view;

    std::vector<Mat4> _matrices[3];
    int _projection = PROJECTION_2D;
    Size _winSize;

    RefPtr<Scene> _runningScene;
    RefPtr<Scene> _nextScene;
    Vector<Scene*> _sceneStack;
    bool _sendCleanupToScene = false;

    float _deltaTime = 0;
    unsigned _totalFrames = 0;
    bool _invalid = true;
    bool _purgeRequested = false;
};

}  // namespace engine

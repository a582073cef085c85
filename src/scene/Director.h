#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "base/Vector.h"
#include "math/Size.h"
#include "math/Vec2.h"
#include "scene/FrameStatistics.h"
#include "scene/ScriptHooks.h"
#include "scene/TransformStack.h"

namespace engine {

class ActionManager;
class Camera;
struct Color4F;
class EventDispatcher;
class GLView;
class Node;
class Renderer;
class Scene;
class Scheduler;
class TextureCache;

/// Owns the frame's machinery and runs it: one mainLoop() a frame. There is one Director, and it lives as long as the
/// process. Main thread only.
class Director : public Ref {
public:
    static Director* getInstance();
    static bool isDirectorCreated();

    // --- What the frame runs on ---
    Scheduler* getScheduler() const { return _scheduler; }
    ActionManager* getActionManager() const { return _actionManager; }
    EventDispatcher* getEventDispatcher() const { return _eventDispatcher; }
    // Not during a frame. Nodes made before keep the old ones, which no longer run.
    void setScheduler(Scheduler* scheduler);
    void setActionManager(ActionManager* manager);
    void setEventDispatcher(EventDispatcher* dispatcher);
    Renderer* getRenderer() const { return _renderer.get(); }
    TextureCache* getTextureCache() const;
    ScriptHooks& getScriptHooks() { return _scriptHooks; }
    GLView* getOpenGLView() const { return _view; }
    void setOpenGLView(GLView* view);

    // --- The frame ---
    void mainLoop();
    void drawScene();
    /// Everything of a frame but the drawing. Scripts may call it.
    void updateWithoutDrawing();
    /// Draws and shows the scene as it is; no time passes.
    void renderSceneAndSwapBuffer();
    /// Frames pass without drawing.
    void setNotRender(bool notRender) { _notRender = notRender; }
    /// The same at another frame rate; 0 stops the frames altogether.
    void setNotRender(bool notRender, unsigned framesPerSecond);
    bool isNotRender() const { return _notRender; }
    /// Frames are drawn and not shown.
    void setNotSwapBuffer(bool notSwapBuffer) { _notSwapBuffer = notSwapBuffer; }
    bool isNotSwapBuffer() const { return _notSwapBuffer; }

    // --- Time, in seconds ---
    float getDeltaTime() const { return _deltaTime; }
    float getTotalTime() const { return static_cast<float>(_totalTime); }
    unsigned getTotalFrames() const { return _totalFrames; }
    /// Added once, to the next scheduler update.
    void setExtraDeltaTime(float seconds) { _extraDeltaTime = seconds; }
    void setNextDeltaTimeZero(bool zero) { _nextDeltaTimeZero = zero; }
    void setAnimationInterval(float seconds);
    float getAnimationInterval() const { return _animationInterval; }
    void startAnimation();
    void stopAnimation() { _invalid = true; }
    bool isAnimating() const { return !_invalid; }
    /// Timers and actions stand still, and frames become rare.
    void pause();
    void resume();
    bool isPaused() const { return _paused; }

    /// For the rest of the process, between the scripts' work and the drawing of each frame.
    static void addStepBeforeDrawing(void (*step)());

    // --- The end and the beginning ---
    /// Closes the game at the next frame.
    void end() { _purgeRequested = true; }
    /// Starts the engine over at the next frame.
    void restart() { _restartRequested = true; }
    /// Each room registers once how it cleans up when a game ends or starts over. Lower orders run first: 0 to 7 the
    /// scene and all that may call back, 8 the task pool, 9 to 13 what plays, talks and draws text, 14 the rooms'
    /// caches, 15 textures, programs and files, 16 to 18 what those were used by, 19 the last references.
    static void addResetStep(int order, std::function<void()> step);
    void reset();
    /// The settings and counters of a new game.
    void initValues();
    /// After a reset, for the scripts' next life in the same window.
    void startOver();

    // --- Caches ---
    enum CachePurge : unsigned { PURGE_SPRITE_FRAMES = 1, PURGE_TEXTURES = 2, PURGE_OTHERS = 4 };
    /// Each cache registers once how it drops what nobody uses.
    static void addCachePurge(CachePurge kind, std::function<void()> purge);
    /// At the end of the frame.
    void requestCachePurge(unsigned kinds) { _requestedPurges |= kinds; }
    void purgeCachedData();
    void receiveMemoryWarning();
    void setRemoveUnusedTexturesOnMemoryWarning(bool remove) { _removeTexturesOnMemoryWarning = remove; }

    // --- Scenes: the one on top of the stack runs from the next frame on ---
    void runWithScene(Scene* scene);
    void pushScene(Scene* scene);
    void replaceScene(Scene* scene);
    void popScene();
    void popToRootScene() { popToSceneStackLevel(1); }
    void popToSceneStackLevel(int level);
    Scene* getRunningScene() const { return _runningScene; }
    /// The one that takes over at the next frame, or null.
    Scene* getNextScene() const { return _nextScene; }
    /// Will the running scene be cleaned up when the next one takes over?
    bool isSendCleanupToScene() const { return _sendCleanupToScene; }
    /// Drawn on top of every scene.
    void setNotificationNode(Node* node);
    Node* getNotificationNode() const { return _notificationNode; }
    /// The running scene's first visible camera whose flag shares a bit with the mask, or null.
    Camera* getVisibleCameraByFlag(unsigned short mask) const;

    // --- Matrices and projection ---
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

    /// Any other number leaves the matrices to the caller.
    enum Projection { PROJECTION_2D, PROJECTION_3D };
    void setProjection(int projection);
    int getProjection() const { return _projection; }
    /// How far the eye is from the scene in the 3D projection.
    float getZEye() const { return _winSize.height / 1.1566f; }

    void setGLDefaultValues();
    void setClearColor(const Color4F& color);
    void setAlphaBlending(bool on);
    void setDepthTest(bool on);
    /// Side 0 culls back faces, 1 front faces, any other both.
    void setCullEnabled(bool enabled, uint8_t side);
    void setViewport();

    // --- Sizes, in points ---
    const Size& getWinSize() const { return _winSize; }
    void setWinSize(const Size& size) { _winSize = size; }
    /// The view's design resolution has changed.
    void updateWinSize();
    Size getWinSizeInPixels() const;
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

    // --- Settings and facts that scripts ask for ---
    void setDisplayStats(bool display) { _displayStats = display; }
    bool isDisplayStats() const { return _displayStats; }
    const FrameStatistics& getStatistics() const { return _statistics; }
    /// Draws the statistics over the scene. text/ fills it.
    static std::function<void(const FrameStatistics&, Renderer&)> drawStatistics;
    /// Do new textures filter linearly, or take the nearest texel?
    void setTextureAntiAlias(bool antiAlias) { _textureAntiAlias = antiAlias; }
    bool isTextureAntiAlias() const { return _textureAntiAlias; }
    void setDeviceOrientation(int orientation) { _deviceOrientation = orientation; }
    int getDeviceOrientation() const { return _deviceOrientation; }

private:
    using Clock = std::chrono::steady_clock;

    Director();
    void scheduleActions();
    void addOwnResetSteps();
    void endTransition();
    void leaveRunningScene();
    void stopWorkers();
    void purgeDirector();
    void restartDirector();

    void calculateDeltaTime();
    float secondsSinceFrameStart() const;
    void pollEvents();
    void updateGame();
    void renderSceneOnly();
    void showStatistics();
    void showFrame();
    void endFrame();
    void handleMemoryWarning();
    void setNextScene();
    void returnToTopScene();

    RefPtr<Scheduler> _scheduler;
    RefPtr<ActionManager> _actionManager;
    RefPtr<EventDispatcher> _eventDispatcher;
    std::unique_ptr<Renderer> _renderer;
    RefPtr<GLView> _view;
    ScriptHooks _scriptHooks;

    RefPtr<Scene> _runningScene;
    RefPtr<Scene> _nextScene;
    Vector<Scene*> _sceneStack;
    RefPtr<Node> _notificationNode;
    bool _sendCleanupToScene = false;

    TransformStack _matrices[3];
    int _projection = PROJECTION_2D;
    Size _winSize;
    float _contentScaleFactor = 1;

    Clock::time_point _frameStart = Clock::now();
    float _deltaTime = 0;
    float _extraDeltaTime = 0;
    double _totalTime = 0;  // A float would stop growing after some days.
    unsigned _totalFrames = 0;
    float _animationInterval = 0;
    float _savedAnimationInterval = 0;
    bool _nextDeltaTimeZero = true;
    bool _paused = false;
    /// No frames are run: only the window's events are looked after.
    bool _invalid = true;
    bool _notRender = false;
    bool _notSwapBuffer = false;
    bool _purgeRequested = false;
    bool _restartRequested = false;

    bool _memoryWarningPending = false;
    bool _removeTexturesOnMemoryWarning = true;
    unsigned _requestedPurges = 0;

    bool _displayStats = false;
    FrameStatistics _statistics;
    bool _textureAntiAlias = true;
    int _deviceOrientation = 0;
};

}  // namespace engine

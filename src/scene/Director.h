#pragma once

#include <functional>
#include <memory>

#include "base/Ref.h"
#include "scene/FrameClock.h"
#include "scene/FrameStatistics.h"
#include "scene/Projection.h"
#include "scene/ResetStep.h"
#include "scene/SceneStack.h"
#include "scene/ScriptHooks.h"

namespace engine {

class ActionManager;
struct Color4F;
class EventDispatcher;
class Renderer;
class SceneDrawing;
class Scheduler;
class TextureCache;

/// Owns the frame's machinery and runs it: one mainLoop() a frame. There is one Director, and it lives as long as the
/// process. Main thread only.
class Director : public Ref, public SceneStack, public Projection, public FrameClock {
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
    SceneDrawing& getSceneDrawing() const { return *_sceneDrawing; }
    TextureCache* getTextureCache() const;
    ScriptHooks& getScriptHooks() { return _scriptHooks; }

    // --- The frame ---
    void mainLoop();
    void drawScene();
    void startAnimation() override { FrameClock::startAnimation(); }
    /// Everything of a frame but the drawing. Scripts may call it.
    void updateWithoutDrawing();
    /// Draws and shows the scene as it is; no time passes.
    void renderSceneAndSwapBuffer();
    /// Frames are drawn and not shown.
    void setNotSwapBuffer(bool notSwapBuffer) { _notSwapBuffer = notSwapBuffer; }
    bool isNotSwapBuffer() const { return _notSwapBuffer; }
    /// For the rest of the process, between the scripts' work and the drawing of each frame.
    static void addStepBeforeDrawing(void (*step)());

    // --- The window, and the state that drawing starts from ---
    void setOpenGLView(GLView* view);
    /// The view's design resolution has changed.
    void updateWinSize();
    void setGLDefaultValues();
    void setClearColor(const Color4F& color);
    void setAlphaBlending(bool on);
    void setDepthTest(bool on);
    /// Side 0 culls back faces, 1 front faces, any other both.
    void setCullEnabled(bool enabled, uint8_t side);

    // --- The end and the beginning ---
    /// Closes the game at the next frame.
    void end() override { _purgeRequested = true; }
    /// Starts the engine over at the next frame.
    void restart() { _restartRequested = true; }
    /// Each room registers once how it cleans up when a game ends or starts over.
    static void addResetStep(ResetStep order, std::function<void()> step);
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

    // --- Settings and facts that scripts ask for ---
    void setDisplayStats(bool display) { _displayStats = display; }
    bool isDisplayStats() const { return _displayStats; }
    /// Draws the statistics over the scene. text/ fills it.
    static std::function<void(const FrameStatistics&, Renderer&)> drawStatistics;
    /// Do new textures filter linearly, or take the nearest texel?
    void setTextureAntiAlias(bool antiAlias) { _textureAntiAlias = antiAlias; }
    bool isTextureAntiAlias() const { return _textureAntiAlias; }
    void setDeviceOrientation(int orientation) { _deviceOrientation = orientation; }
    int getDeviceOrientation() const { return _deviceOrientation; }

private:
    Director();
    void onProjectionChanged() override;
    void scheduleActions();
    void addOwnResetSteps();
    void stopWorkers();
    void purgeDirector();
    void restartDirector();
    void pollEvents();
    void updateGame();
    void renderSceneOnly();
    void showStatistics();
    void showFrame();
    void endFrame();
    void handleMemoryWarning();

    RefPtr<Scheduler> _scheduler;
    RefPtr<ActionManager> _actionManager;
    RefPtr<EventDispatcher> _eventDispatcher;
    std::unique_ptr<Renderer> _renderer;
    std::unique_ptr<SceneDrawing> _sceneDrawing;
    ScriptHooks _scriptHooks;
    FrameStatistics _statistics;
    unsigned _requestedPurges = 0;
    int _deviceOrientation = 0;
    bool _notSwapBuffer = false;
    bool _purgeRequested = false;
    bool _restartRequested = false;
    bool _memoryWarningPending = false;
    bool _removeTexturesOnMemoryWarning = true;
    bool _displayStats = false;
    bool _textureAntiAlias = true;
};

}  // namespace engine

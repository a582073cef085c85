#include "scene/Director.h"

#include <map>
#include <utility>

#include "base/AsyncTaskPool.h"
#include "base/AutoreleasePool.h"
#include "base/Configuration.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "base/log.h"
#include "base/mainThread.h"
#include "files/FileUtils.h"
#include "files/PakSet.h"
#include "files/UserDefault.h"
#include "platform/ApplicationProtocol.h"
#include "platform/GLView.h"
#include "renderer/GLStateCache.h"
#include "renderer/RenderState.h"
#include "renderer/Renderer.h"
#include "renderer/SceneView.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/image/Image.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/GLProgramStateCache.h"
#include "renderer/textures/TextureCache.h"
#include "renderer/textures/imageLoading.h"
#include "scene/ActionManager.h"
#include "scene/Camera.h"
#include "scene/Scene.h"
#include "scene/SceneDrawing.h"
#include "scene/events/Controller.h"
#include "scene/events/EventDispatcher.h"
#include "script/PythonHold.h"

// In threaded mode the main thread holds the interpreter only while scripts may be called: from the window's events to
// the scheduler's update, and while the frame's dead are deleted. Drawing leaves it to the scripts' own threads.

namespace engine {

static Director* instance = nullptr;

static std::multimap<ResetStep, std::function<void()>>& resetSteps() {
    static std::multimap<ResetStep, std::function<void()>> steps;
    return steps;
}

static std::vector<std::pair<Director::CachePurge, std::function<void()>>>& cachePurges() {
    static std::vector<std::pair<Director::CachePurge, std::function<void()>>> purges;
    return purges;
}

static std::vector<void (*)()> stepsBeforeDrawing;

static void purgeCaches(unsigned kinds) {
    // Textures last: what the other caches drop lets go of some.
    for (const unsigned turn : {kinds & ~Director::PURGE_TEXTURES, kinds & Director::PURGE_TEXTURES}) {
        for (auto& [kind, purge] : cachePurges()) {
            if (kind & turn) purge();
        }
    }
}

std::function<void(const FrameStatistics&, Renderer&)> Director::drawStatistics;

Director* Director::getInstance() {
    if (!instance) new Director;
    return instance;
}

bool Director::isDirectorCreated() {
    return instance;
}

Director::Director() {
    instance = this;  // What is made below may ask for it.
    _scheduler = Scheduler::getMain();
    _actionManager = RefPtr<ActionManager>::adopt(new ActionManager);
    _eventDispatcher = RefPtr<EventDispatcher>::adopt(new EventDispatcher);
    _renderer = std::make_unique<Renderer>();
    _sceneDrawing = std::make_unique<SceneDrawing>(*this);
    initMatrixStack();
    initValues();
    addOwnResetSteps();
    addCachePurge(PURGE_TEXTURES, [] { TextureCache::getInstance()->removeUnusedTextures(); });

    logHooks.memoryWarning = [] { instance->receiveMemoryWarning(); };
    sceneView.modelView = []() -> const Mat4& { return instance->getMatrix(MATRIX_STACK_MODELVIEW); };
    sceneView.projection = []() -> const Mat4& { return instance->getMatrix(MATRIX_STACK_PROJECTION); };
    sceneView.cameraView = []() -> const Mat4* {
        const Camera* camera = Camera::getVisitingCamera();
        return camera ? &camera->getCachedViewMatrix() : nullptr;
    };
    sceneView.isVisible = [](const AABB& box) {
        Camera* camera = Camera::getVisitingCamera();
        return !camera || camera->isVisibleInFrustum(box);
    };
    sceneView.runningTime = [] { return instance->getTotalTime(); };
    sceneView.frame = [] { return instance->_totalFrames; };
    sceneView.resetMatrices = [] { instance->initMatrixStack(); };
    sceneView.contentScaleFactor = [] { return instance->getContentScaleFactor(); };
    sceneView.textureAntiAlias = [] { return instance->_textureAntiAlias; };
}

TextureCache* Director::getTextureCache() const {
    return TextureCache::getInstance();
}

void Director::setScheduler(Scheduler* scheduler) {
    if (scheduler == _scheduler) return;
    _scheduler->unscheduleUpdate(_actionManager.get());
    _scheduler = scheduler;
    Scheduler::setMain(scheduler);
    scheduleActions();
}

void Director::setActionManager(ActionManager* manager) {
    if (manager == _actionManager) return;
    _scheduler->unscheduleUpdate(_actionManager.get());
    _actionManager = manager;
    scheduleActions();
}

void Director::setEventDispatcher(EventDispatcher* dispatcher) {
    _eventDispatcher = dispatcher;
}

void Director::onProjectionChanged() {
    _eventDispatcher->dispatchCustomEvent("director_projection_changed", this);
}

/// Before everything else that runs in a frame.
void Director::scheduleActions() {
    _scheduler->scheduleUpdate(_actionManager.get(), INT_MIN, false);
}

void Director::initValues() {
    const Configuration* settings = Configuration::getInstance();
    initTime(1 / settings->getValue("engine.fps", Value(60)).asFloat());
    _displayStats = settings->getValue("engine.display_fps", Value(false)).asBool();
    Image::setPVRImagesHavePremultipliedAlpha(
        settings->getValue("engine.texture.pvrv2_has_alpha_premultiplied", Value(true)).asBool());

    initProjection();
    _purgeRequested = _restartRequested = false;
    _removeTexturesOnMemoryWarning = true;
    _textureAntiAlias = true;
    _deviceOrientation = 0;
    _statistics = {};
    scheduleActions();
}

// --- The frame ---

void Director::mainLoop() {
    if (std::exchange(_purgeRequested, false)) return purgeDirector();
    if (std::exchange(_restartRequested, false)) {
        restartDirector();
    } else if (isAnimating()) {
        drawScene();
        return endFrame();
    }
    pollEvents();
}

void Director::addStepBeforeDrawing(void (*step)()) {
    stepsBeforeDrawing.push_back(step);
}

void Director::drawScene() {
    calculateDeltaTime();
    {
        const PythonHold hold;
        pollEvents();
        if (getOpenGLView() && !isAnimating()) return;
        updateGame();
    }
    for (const auto step : stepsBeforeDrawing) step();
    if (isNotRender()) return renderSceneOnly();

    _renderer->clear();
    setNextScene();
    pushMatrix(MATRIX_STACK_MODELVIEW);
    _renderer->drawnBatches = _renderer->drawnVertices = 0;
    if (Scene* scene = getRunningScene()) scene->render(_renderer.get());
    if (Node* node = getNotificationNode()) node->visit(_renderer.get(), Mat4::IDENTITY, 0);
    if (_displayStats) showStatistics();
    _renderer->render(false);
    static const std::string afterDraw = "director_after_draw";
    _eventDispatcher->dispatchCustomEvent(afterDraw, this);
    popMatrix(MATRIX_STACK_MODELVIEW);
    ++_totalFrames;
    showFrame();

    if (!_displayStats) return;
    const float cost = secondsSinceFrameStart();
    _scriptHooks.checkFrameTime(cost);
    _statistics.addCost(cost);
}

void Director::pollEvents() {
    if (!_view) return;
    const PythonHold hold;
    _view->pollEvents();
    Controller::pollControllers();
}

void Director::updateGame() {
    _totalTime += _deltaTime;
    if (auto* application = ApplicationProtocol::getInstance()) application->applicationUpdate(_deltaTime);
    if (isPaused()) return;
    if (_extraDeltaTime > 0) _deltaTime += std::exchange(_extraDeltaTime, 0.0f);
    _scheduler->update(_deltaTime);
}

void Director::renderSceneOnly() {
    setNextScene();
    pushMatrix(MATRIX_STACK_MODELVIEW);
    if (Scene* scene = getRunningScene()) scene->visitCamerasWithoutDrawing(_renderer.get());
    popMatrix(MATRIX_STACK_MODELVIEW);
    ++_totalFrames;
}

void Director::showStatistics() {
    _statistics.addFrame(_deltaTime);
    _statistics.setDrawn(_renderer->drawnBatches, _renderer->drawnVertices);
    if (drawStatistics) drawStatistics(_statistics, *_renderer);
}

void Director::showFrame() {
    if (_view && !_notSwapBuffer) _view->swapBuffers();
}

void Director::endFrame() {
    {
        const PythonHold hold;
        PoolManager::getInstance()->getCurrentPool()->clear();
        if (std::exchange(_memoryWarningPending, false)) handleMemoryWarning();
        DeleteQueue::getInstance().flush();
    }
    if (!_requestedPurges) return;
    const DeleteQueue::ImmediateSection section;
    purgeCaches(std::exchange(_requestedPurges, 0));
}

void Director::updateWithoutDrawing() {
    calculateDeltaTime();
    {
        const PythonHold hold;
        updateGame();
    }
    renderSceneOnly();
}

void Director::renderSceneAndSwapBuffer() {
    requireMainThread();
    _renderer->clear();
    pushMatrix(MATRIX_STACK_MODELVIEW);
    _renderer->drawnBatches = _renderer->drawnVertices = 0;
    if (Scene* scene = getRunningScene()) scene->render(_renderer.get());
    if (_displayStats) showStatistics();
    _renderer->render(false);
    popMatrix(MATRIX_STACK_MODELVIEW);
    showFrame();
}

// --- The end and the beginning ---

void Director::purgeDirector() {
    const PythonHold hold;
    // Before anything is taken down: scripts save their games now.
    if (auto* application = ApplicationProtocol::getInstance()) application->applicationWillTerminate();
    reset();
    checkGLError();
    if (_view) _view->end();
    _view = nullptr;
}

void Director::restartDirector() {
    const PythonHold hold;
    reset();
    scheduleActions();
    startAnimation();
}

void Director::startOver() {
    const bool displayStats = _displayStats;
    initValues();
    _displayStats = displayStats;
    // Else the new game might stay unseen, or its time stand still, because the old one's did.
    setNotRender(false);
    _notSwapBuffer = false;
    _scheduler->setTimeScale(1);
    if (_view) _view->setCursorVisible(true);
    _eventDispatcher->setEnabled(true);
    setGLDefaultValues();
}

void Director::addResetStep(ResetStep order, std::function<void()> step) {
    resetSteps().emplace(order, std::move(step));
}

void Director::addOwnResetSteps() {
    addResetStep(ResetStep::SCENES, [this] {
        leaveAllScenes();
        stopAnimation();
        _totalTime = 0;
    });
    addResetStep(ResetStep::TIMERS, [this] {
        _scheduler->unscheduleAll();
        // Those of scenes further down the stack would keep their nodes alive.
        _actionManager->removeAllActions();
    });
    addResetStep(ResetStep::EVENTS, [this] { _eventDispatcher->removeAllEventListeners(); });
    addResetStep(ResetStep::SCRIPTS, [this] { _scriptHooks.clear(); });
    addResetStep(ResetStep::WORKERS, [this] {
        // Textures still loading were for scripts and scenes that are gone by now.
        TextureCache::getInstance()->waitForQuit();
        stopWorkers();
    });
    addResetStep(ResetStep::RESOURCES, [] {
        if (auto* application = ApplicationProtocol::getInstance()) application->applicationCleanup();
    });
    addResetStep(ResetStep::CACHES, [this] { stopWorkers(); });  // What the steps before have set to work.
    addResetStep(ResetStep::TEXTURES, [] {
        TextureCache::destroyInstance();
        GLProgramStateCache::destroyInstance();
        GLProgramCache::destroyInstance();
        FileUtils::destroyInstance();
        GLStateCache::invalidateStateCache();
        closeAllPaks();
        RenderState::finalize();
        UserDefault::destroyInstance();
    });
}

void Director::reset() {
    for (auto& [order, step] : resetSteps()) step();
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
    _requestedPurges = 0;
}

/// What the workers have finished is still delivered, while there is everything it may ask for.
void Director::stopWorkers() {
    AsyncTaskPool* pool = AsyncTaskPool::getInstance();
    pool->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
    pool->tasks(AsyncTaskPool::TaskType::NETWORK).waitUntilIdle();
    AsyncTaskPool::destroyInstance();
    _scheduler->performHandedOverFunctions();
    performAllWaitingWork();
}

// --- Caches ---

void Director::addCachePurge(CachePurge kind, std::function<void()> purge) {
    cachePurges().emplace_back(kind, std::move(purge));
}

void Director::purgeCachedData() {
    purgeCaches(PURGE_SPRITE_FRAMES | PURGE_TEXTURES | PURGE_OTHERS);
    if (_view) log("%s\n", TextureCache::getInstance()->getCachedTextureInfo().c_str());
    FileUtils::getInstance()->purgeCachedEntries();
}

void Director::receiveMemoryWarning() {
    _memoryWarningPending = true;
    log("Engine: !!!ReceiveMemoryWarning");
}

void Director::handleMemoryWarning() {
    if (_removeTexturesOnMemoryWarning) purgeCaches(PURGE_TEXTURES);
    _scriptHooks.onMemoryWarning();
}

}  // namespace engine

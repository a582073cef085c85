#include "map/CCKvMapSceneManager.h"

#include <cstdio>
#include <vector>

#include "base/log.h"
#include "map/CCKvMap.h"
#include "map/CCKvMapScene.h"
#include "renderer/buffers/GLBuffer.h"
#include "renderer/gl.h"
#include "scene/Director.h"
#include "scene/ScriptEngineManager.h"
#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/scriptCalls.h"
#include "script/scriptErrors.h"
#include "script/wrapRef.h"

namespace engine {

static ScriptEngineProtocol* scriptEngine() {
    return ScriptEngineManager::getInstance()->getScriptEngine();
}

CCKvMapSceneManager::CCKvMapSceneManager() = default;
CCKvMapSceneManager::~CCKvMapSceneManager() = default;

CCKvMapSceneManager* CCKvMapSceneManager::makeInstance() {
    instance = new CCKvMapSceneManager;
    // The scripts' next life has a module "map" of its own, and may enter the same map again.
    Director::addResetStep(ResetStep::SCRIPTS, destroyInstance);
    if (!scriptEngine()) return instance;
    // Only now: the module may ask for the manager while it is imported.
    const PythonHold hold;
    instance->scriptModule();
    return instance;
}

void CCKvMapSceneManager::destroyInstance() {
    if (!instance) return;
    instance->leaveScene();
    instance->_scene = nullptr;
    instance->_importFailed = false;
    if (!instance->_module) return;
    const PythonHold hold;
    Py_CLEAR(instance->_module);
}

// --- Maps ---

CCKvMapScene* CCKvMapSceneManager::getCurrentScene() const {
    return _scene;
}

CCKvMap* CCKvMapSceneManager::getCurrentMap() const {
    return _scene ? _scene->getMap() : nullptr;
}

bool CCKvMapSceneManager::enterScene(Node* parent, const std::string& name, Node* hero) {
    log("enterScene=%s", name.c_str());
    return hero && enter(parent, name, hero->getPosition(), hero);
}

bool CCKvMapSceneManager::enterSceneByPos(Node* parent, const std::string& name, const Vec2& start) {
    log("enterScene=%s,%f,%f", name.c_str(), start.x, start.y);
    return enter(parent, name, start, nullptr);
}

bool CCKvMapSceneManager::enter(Node* parent, const std::string& name, const Vec2& start, Node* hero) {
    if (name.empty()) return false;
    if (_scene && _scene->getName() == name) return true;
    if (!parent) return false;

    leaveScene();
    _sceneScaleLocked = true;
    if (!_scene) _scene = CCKvMapScene::create();
    if (!_scene->loadMap(name, start)) return false;
    if (_scene->getParent() != parent) {
        _scene->removeFromParent();
        parent->addChild(_scene, 1);
    }
    _scene->setPosition(0, 0);
    // Last: the hero's script may hear of it, and do with the map what it likes.
    if (hero) getCurrentMap()->setMapHero(hero);
    log("success, enterScene=%s", name.c_str());
    return true;
}

bool CCKvMapSceneManager::leaveScene() {
    log("leaveScene");
    if (!getCurrentMap()) {
        log("leaveScene fail");
        return false;
    }
    // Without cleanup: the hero takes its animations and timers to the next map.
    _scene->removeChild(getCurrentMap(), false);
    _scene->setMap(nullptr);
    _scene->removeFromParentAndCleanup(false);
    _scene->setName("");
    _sceneScaleLocked = false;
    log("leaveScene success");
    return true;
}

// --- Scales, cells and sizes ---

bool CCKvMapSceneManager::setSceneScale(float scale) {
    if (_sceneScaleLocked || !isUsableFactor(scale)) return false;
    _sceneScale = scale;
    _sceneScaleLocked = true;
    return true;
}

void CCKvMapSceneManager::setMapScale(float scale) {
    if (isUsableFactor(scale)) _mapScale = _baseMapScale = scale;
}

void CCKvMapSceneManager::setMapUnit(int unit) {
    if (unit > 0) _mapUnit = unit;
}

bool CCKvMapSceneManager::doMapScale(float scale) {
    const RefPtr<CCKvMap> map = getCurrentMap();
    if (!map || !isUsableFactor(scale) || !map->fillsWindowAt(scale)) return false;
    const float before = std::exchange(_mapScale, scale);
    map->zoom({{before, _mapUnit}, {scale, _mapUnit}});
    return true;
}

Size CCKvMapSceneManager::getVisibleSize() const {
    return Director::getInstance()->getWinSize();
}

Size CCKvMapSceneManager::getVisibleSizeInPixels() const {
    return Director::getInstance()->getWinSizeInPixels();
}

// --- The scripts' module ---

PyObject* CCKvMapSceneManager::scriptModule() {
    if (_module) return _module;
    PyOwned module(PyImport_ImportModule("map"));
    // It is tried again at every touch and step, but one report is enough.
    if (!module && !std::exchange(_importFailed, true)) ReportPyError();
    PyErr_Clear();
    if (!_module) _module = module.take();
    return _module;
}

bool CCKvMapSceneManager::dispatchMapTouch(const char* function, Touch* touch, Event* event) {
    if (!scriptEngine() || !getCurrentMap()) return false;
    const PythonHold hold;
    PyObject* module = scriptModule();
    return module && scriptEngine()->handleTouchEvent(module, function, touch, event, true);
}

void CCKvMapSceneManager::notifyMapLoading(int value, float progress) {
    if (!scriptEngine()) return;
    const PythonHold hold;
    PyObject* module = scriptModule();
    if (!module || !getCurrentMap()) return;
    const PyOwned map(wrapRef(getCurrentMap()));
    CallPyObjectMethod(module, "OnMapLoading", "", nullptr, "(Oif)", map.get(), value, progress);
}

void CCKvMapSceneManager::notifyHeroCell(Cell cell) {
    const PythonHold hold;
    CallPyObjectMethod(scriptModule(), "HeroUpdatePos", "", nullptr, "(ii)", cell.x, cell.y);
}

void CCKvMapSceneManager::testVBO() {
    const std::vector<char> zeros(96000);
    GLBuffer(1, 96000, GL_DYNAMIC_DRAW).update(zeros.data(), 96000, 0, "bytes", "size");
    GLBuffer(1, 12000, GL_STATIC_DRAW).update(zeros.data(), 12000, 0, "bytes", "size");
    std::puts("testvbo");
}

}  // namespace engine

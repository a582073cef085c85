#include "map/CCKvMapScene.h"

#include "base/autoreleased.h"
#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"

namespace engine {

CCKvMapScene::CCKvMapScene() = default;

CCKvMapScene::~CCKvMapScene() {
    if (_map) _map->setScene(nullptr);
}

CCKvMapScene* CCKvMapScene::create() {
    return autoreleased(new CCKvMapScene, &CCKvMapScene::init);
}

bool CCKvMapScene::init() {
    setSwallowsTouches(false);
    setTouchEnabled(true);
    return true;
}

bool CCKvMapScene::loadMap(const std::string& name, const Vec2& start) {
    CCKvMap* map = CCKvMap::create();
    map->setScale(CCKvMapSceneManager::getInstance()->getSceneScale());
    setMap(map);
    const bool loaded = map->loadMapDescription(name + ".map");
    setName(loaded ? name : "");
    if (loaded) {
        map->initView(start);
    } else {
        setMap(nullptr);
    }
    return loaded;
}

CCKvMap* CCKvMapScene::getMap() const {
    return _map;
}

void CCKvMapScene::setMap(CCKvMap* map) {
    if (_map == map) return;
    if (const RefPtr<CCKvMap> old = std::exchange(_map, map)) {
        old->setScene(nullptr);
        removeChild(old);
    }
    if (!map) return;
    addChild(map, 1);
    map->setScene(this);
}

bool CCKvMapScene::onTouchBegan(Touch* touch, Event* event) {
    return CCKvMapSceneManager::getInstance()->dispatchMapTouch("MapTouchBegan", touch, event);
}
void CCKvMapScene::onTouchMoved(Touch* touch, Event* event) {
    CCKvMapSceneManager::getInstance()->dispatchMapTouch("MapTouchMoved", touch, event);
}
void CCKvMapScene::onTouchEnded(Touch* touch, Event* event) {
    CCKvMapSceneManager::getInstance()->dispatchMapTouch("MapTouchEnded", touch, event);
}
void CCKvMapScene::onTouchCancelled(Touch* touch, Event* event) {
    CCKvMapSceneManager::getInstance()->dispatchMapTouch("MapTouchCancelled", touch, event);
}

}  // namespace engine

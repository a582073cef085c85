#include <algorithm>

#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"
#include "map/grids/CCKvMapBlock.h"
#include "map/grids/CCKvMapJump.h"
#include "map/tiles/CCKvMapMap.h"
#include "map/walking/CCMoveObjProxy.h"

namespace engine {

// Where the map stands in the window, and how large.

float CCKvMap::getWorldScale() const {
    float scale = 1;
    for (const Node* node = this; node; node = node->getParent()) scale *= node->getScale();
    return scale;
}

Rect CCKvMap::getViewRect() const {
    const Size window = CCKvMapSceneManager::getInstance()->getVisibleSize();
    const Vec2 low = worldToMap({0, 0});
    const Vec2 high = worldToMap({window.width, window.height});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void CCKvMap::setPosition(float x, float y) {
    Node::setPosition(x, y);
    updateLayers();
}

void CCKvMap::updateLayers() {
    _mapLayer->updateTiles(_position);
    if (_backgroundLayer->getWidth() == 0) return;
    _backgroundLayer->setPosition(worldToMap(getBGPosition()));
    _backgroundLayer->updateTiles(getBGPosition());
}

Vec2 CCKvMap::centerViewOn(const Vec2& point) const {
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const float scale = getWorldScale();
    const auto place = [scale](float coordinate, float window, float map, float offset) {
        const float centred = window * 0.5f - coordinate * scale + offset;
        const float lowest = window - map * scale + offset;
        return static_cast<float>(truncated((lowest > centred ? lowest : std::min(centred, offset)) + 0.5));
    };
    const Size window = manager->getVisibleSize(), map = getMapSize();
    const Vec2& offset = manager->getMapPos();
    return {place(point.x, window.width, map.width, offset.x), place(point.y, window.height, map.height, offset.y)};
}

Vec2 CCKvMap::exactViewOn(const Vec2& point) const {
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const float scale = getWorldScale();
    const auto place = [scale](float coordinate, float window, float map) {
        const float centred = window * 0.5f - coordinate * scale;
        return centred > 0 ? 0 : std::max(window - map * scale, centred);
    };
    const Size window = manager->getVisibleSize(), map = getMapSize();
    return Vec2(place(point.x, window.width, map.width), place(point.y, window.height, map.height)) +
           manager->getMapPos();
}

bool CCKvMap::fillsWindowAt(float mapScale) const {
    const Size window = CCKvMapSceneManager::getInstance()->getVisibleSize();
    return window.width + 2.0 <= _mapLayer->getWidth() * double{mapScale} &&
           window.height + 2.0 <= _mapLayer->getHeight() * double{mapScale};
}

void CCKvMap::zoom(float mapScale, float ratio) {
    Node* const parts[] = {_mapLayer, _block, _shelter, _jumps};
    for (Node* part : parts) part->setScale(mapScale);
    const Vector<Node*> children = _children;  // Placing a walker may run its script.
    for (Node* child : children) {
        if (std::ranges::find(parts, child) != std::end(parts)) continue;
        // The background has its place from the map's, and must keep its order.
        const bool isObject = child != _backgroundLayer && !dynamic_cast<CCMoveObjProxy*>(child);
        if (isObject) setObjPosition(child, child->getPosition() * ratio);
        scaleBy(*child, ratio);
    }
    if (!_hero) return;
    setPosition(centerViewOn(_hero->getPos()));
    notifyPosChange(_hero->getNode());
}

}  // namespace engine

#include <algorithm>

#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"
#include "map/grids/CCKvMapBlock.h"
#include "map/grids/CCKvMapJump.h"
#include "map/tiles/CCKvMapLayerManager.h"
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
    const float scale = getWorldScale();
    return {worldToMap({0, 0}), {window.width / scale, window.height / scale}};
}

void CCKvMap::setPosition(float x, float y) {
    Node::setPosition(x, y);
    updateLayers();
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

Vec2 CCKvMap::centerViewOn(const Vec2& point) const {
    const Vec2 exact = exactViewOn(point);
    return {static_cast<float>(truncated(exact.x + 0.5)), static_cast<float>(truncated(exact.y + 0.5))};
}

void CCKvMap::initView(const Vec2& start) {
    // A map that was left, or never entered, must not take the tile loader from the one that is shown.
    if (_scene) {
        _firstLoad.begin(start);
        CCKvMapLayerManager::getInstance()->setMap(this);
    }
    if (_parent) _parent->setAnchorPoint({0, 0});
    setPosition(exactViewOn(start));
}

void CCKvMap::resetViewAt(const Vec2& position) {
    initView(position);
    _firstLoad.unloadOtherTiles();
}

bool CCKvMap::fillsWindowAt(float mapScale) const {
    const Size window = CCKvMapSceneManager::getInstance()->getVisibleSize();
    return window.width + 2.0 <= _mapLayer->getWidth() * double{mapScale} &&
           window.height + 2.0 <= _mapLayer->getHeight() * double{mapScale};
}

void CCKvMap::zoom(const MapZoom& zoom) {
    for (Node* part : std::initializer_list<Node*>{_mapLayer, _block, _shelter, _jumps}) {
        part->setScale(zoom.to.mapScale);
    }
    scaleBy(*_backgroundLayer, zoom.ratio());
    _zoom *= zoom.ratio();
    for (Node* child : _children) {
        if (!isZoomed(*child)) continue;
        scaleBy(*child, zoom.ratio());
        if (CCMoveObjProxy* proxy = getProxyOf(child)) {
            proxy->zoom(zoom);
        } else {
            setObjPosition(child, zoom(child->getPosition()));
        }
    }
    if (getMapHero()) setPosition(centerViewOn(getMapHero()->getPos()));
}

}  // namespace engine

#include "map/CCKvMap.h"

#include <algorithm>
#include <climits>

#include "base/StringUtils.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "map/CCKvMapSceneManager.h"
#include "map/grids/CCKvMapBlock.h"
#include "map/grids/CCKvMapJump.h"
#include "map/mapText.h"
#include "map/tiles/CCKvMapLayerManager.h"
#include "map/tiles/CCKvMapMap.h"
#include "map/walking/CCMoveObjProxy.h"
#include "map/walking/tellScript.h"
#include "renderer/textures/Texture2D.h"
#include "scene/SiblingFollower.h"

namespace engine {

static uint16_t nextSerial = 0;
static constexpr int framesBetweenLookAbouts = 10;
/// In a tile's key: where the background's tiles begin, and how many tiles there can be in all.
static constexpr uint32_t firstBackgroundIndex = 10000, keysPerMap = 0x10000;

CCKvMap::CCKvMap()
    : _mapScale(CCKvMapSceneManager::getInstance()->getMapScale()),
      _zoom(CCKvMapSceneManager::getInstance()->getZoom()),
      _serial(nextSerial++) {}

CCKvMap::~CCKvMap() {
    unzoomChildren();
    // Scripts may hold on to layers.
    _mapLayer->setMap(nullptr);
    _backgroundLayer->setMap(nullptr);
}

CCKvMap* CCKvMap::create() {
    return autoreleased(new CCKvMap, &CCKvMap::init);
}

bool CCKvMap::init() {
    _mapLayer = CCKvMapMap::create();
    _backgroundLayer = CCKvMapMap::create();
    _block = CCKvMapBlock::create();
    _jumps = CCKvMapJump::create();
    _shelter = CCKvMapBlock::create();
    _mapLayer->setMap(this);
    _backgroundLayer->setMap(this);
    const std::pair<Node*, int> parts[] = {
        {_mapLayer, -1000}, {_backgroundLayer, -1010}, {_block, -900}, {_jumps, -800}, {_shelter, -900},
    };
    for (const auto& [part, z] : parts) {
        addChild(part, z);
        part->setScale(_mapScale);
    }
    // Before all that looks where the walkers are.
    scheduleUpdateWithPriority(INT_MIN);
    return true;
}

bool CCKvMap::loadMapDescription(const std::string& file) {
    enum Token { LAYER, BLOCK, JUMPS, UNUSED, SHELTER, BACKGROUND };
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const std::string& folder = manager->getMapResPath();
    const auto refuse = [&](const std::string& name) {
        log("Error: the map \"%s\" can't be loaded: \"%s\" is missing or damaged", file.c_str(),
            (folder + name).c_str());
        return false;
    };
    const Data data = FileUtils::getInstance()->getDataFromFile(folder + file);
    const std::vector<std::string> names = splitMapText(data.text());
    // The first name starts at the first byte.
    if (names.size() <= SHELTER || !data.text().starts_with(names[LAYER])) return refuse(file);

    const int unit = manager->getMapUnit();
    if (!_mapLayer->loadLayerFile(folder + names[LAYER])) return refuse(names[LAYER]);
    setName(_mapLayer->getNamePrefix());
    if (names.size() > BACKGROUND && !_backgroundLayer->loadLayerFile(folder + names[BACKGROUND])) {
        return refuse(names[BACKGROUND]);
    }
    if (!_block->loadFromFile(folder + names[BLOCK], unit, unit)) return refuse(names[BLOCK]);
    if (!_jumps->loadFromFile(folder + names[JUMPS], unit, unit)) return refuse(names[JUMPS]);
    return _shelter->loadFromFile(folder + names[SHELTER], unit, unit) || refuse(names[SHELTER]);
}

void CCKvMap::setScene(CCKvMapScene* scene) {
    if (std::exchange(_scene, scene) && !scene) leave();
}

void CCKvMap::leave() {
    _firstLoad.setState(FirstLoad::IDLE);
    // Paused actions would keep the map alive.
    stopAllActions();
    _walkers.dropAll();
    // The next map may get its nodes before this one is gone.
    unzoomChildren();
    _zoom = 1;
    _mapLayer->unloadAllTiles();
    _backgroundLayer->unloadAllTiles();
    // Textures are held by name, and the next map may mean other pictures by the same names.
    CCKvMapLayerManager* loader = CCKvMapLayerManager::getInstance();
    if (loader->getMap() == this) loader->purge();
}

void CCKvMap::update(float dt) {
    // Scripts may leave the map in any of this. It isn't held then: its nodes must be free for the next one.
    _walkers.step(dt);
    _firstLoad.update();
    if (++_frames % framesBetweenLookAbouts != 0) return;
    _walkers.dropForgotten();
    // The window may have grown, or a scale changed.
    updateLayers();
}

// --- Its parts ---

CCKvMapMap* CCKvMap::getMapLayer() const {
    return _mapLayer;
}
CCKvMapMap* CCKvMap::getBGLayer() const {
    return _backgroundLayer;
}
CCKvMapBlock* CCKvMap::getMapBlock() const {
    return _block;
}
CCKvMapBlock* CCKvMap::getMapShelter() const {
    return _shelter;
}
CCKvMapJump* CCKvMap::getMapJump() const {
    return _jumps;
}
Size CCKvMap::getMapSize() const {
    return _mapLayer->getScaledSize();
}
Size CCKvMap::getBgMapSize() const {
    return _backgroundLayer->getScaledSize();
}

// --- The tiles ---

std::string CCKvMap::getLayerNameByPos(Cell cell) const {
    const int64_t unit = CCKvMapSceneManager::getInstance()->getMapUnit();
    for (const MapLayerTile& tile : _mapLayer->getInfo().tiles) {
        if (tile.horizontal.holds(cell.x * unit) && tile.vertical.holds(cell.y * unit)) return tile.name;
    }
    return {};
}

std::string CCKvMap::getLayerStatus(const std::string& tileName) const {
    const MapLayerTile* tile = _mapLayer->findTile(tileName);
    if (!tile) return "can not find layer";
    const KvMapLayerTarget* target = tile->target;
    return StringUtils::format("img=%s, target=%p, status=%d, parent=%d\n", tileName.c_str(),
                               static_cast<const void*>(target), static_cast<int>(tile->status),
                               target ? target->getParent() == _mapLayer : -1);
}

int CCKvMap::getTextureByLayerName(const std::string& tileName) const {
    const Texture2D* texture = CCKvMapLayerManager::getInstance()->getTexture(tileName);
    return texture ? static_cast<int>(texture->getName()) : 0;
}

uint32_t CCKvMap::tileKeyOf(const std::string& tileName) const {
    const uint32_t firstKey = _serial * keysPerMap;
    if (const auto index = _mapLayer->getInfo().indexOf(tileName)) return firstKey + *index;
    const auto index = _backgroundLayer->getInfo().indexOf(tileName);
    return firstKey + (index ? firstBackgroundIndex + *index : keysPerMap - 1);
}

std::string CCKvMap::tileNameOfKey(uint32_t key) const {
    if (key / keysPerMap != _serial) return {};
    const uint32_t index = key % keysPerMap;
    const bool isBackground = index >= firstBackgroundIndex;
    const auto& tiles = (isBackground ? _backgroundLayer : _mapLayer)->getInfo().tiles;
    const uint32_t inLayer = isBackground ? index - firstBackgroundIndex : index;
    return inLayer < tiles.size() ? tiles[inLayer].name : std::string();
}

void CCKvMap::onTileReady(const std::string& tileName) {
    if (getLoadState() == FirstLoad::IDLE) return;
    _backgroundLayer->attachTileByName(tileName);
    _mapLayer->attachTileByName(tileName);
    _firstLoad.onTileReady(tileName);
}

void CCKvMap::updateLayers() {
    _mapLayer->updateTiles(_position);
    if (_backgroundLayer->getWidth() == 0) return;
    _backgroundLayer->setPosition(worldToMap(getBGPosition()));
    _backgroundLayer->updateTiles(getBGPosition());
}

// --- Children ---

bool CCKvMap::isZoomed(const Node& child) const {
    const Node* const parts[] = {_mapLayer, _backgroundLayer, _block, _shelter, _jumps};
    return std::ranges::find(parts, &child) == std::end(parts) && !dynamic_cast<const SiblingFollower*>(&child);
}

void CCKvMap::scaleBy(Node& node, float ratio) {
    node.setScaleX(node.getScaleX() * ratio);
    node.setScaleY(node.getScaleY() * ratio);
    node.setScaleZ(node.getScaleZ() * ratio);
}

void CCKvMap::addChildHelper(Node* child, int localZOrder, int tag, const std::string& name, bool setTag) {
    Node::addChildHelper(child, localZOrder, tag, name, setTag);
    if (!isZoomed(*child)) return;
    scaleBy(*child, _zoom);
    if (_shelter->isBlocked(_shelter->cellAt(child->getPosition()))) {
        tellScript(*child, "SetOpacity", "(i)", CCMoveObjProxy::shelterOpacity);
    }
}

void CCKvMap::unzoom(Node* child) {
    if (child && child->getParent() == this && isZoomed(*child)) scaleBy(*child, 1 / _zoom);
}

void CCKvMap::unzoomChildren() {
    for (Node* child : _children) unzoom(child);
}

void CCKvMap::removeChild(Node* child, bool cleanup) {
    _walkers.dropProxyOf(child);
    unzoom(child);
    Node::removeChild(child, cleanup);
}

void CCKvMap::destroyChild(Node* child) {
    _walkers.dropProxyOf(child);
    unzoom(child);
    Node::destroyChild(child);
}

void CCKvMap::removeAllChildrenWithCleanup(bool cleanup) {
    unzoomChildren();
    Node::removeAllChildrenWithCleanup(cleanup);
}

}  // namespace engine

#include "map/tiles/CCKvMapMap.h"

#include <algorithm>
#include <climits>

#include "base/autoreleased.h"
#include "files/FileUtils.h"
#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"
#include "map/tiles/CCKvMapLayerManager.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"

namespace engine {

using Status = MapLayerTile::Status;

/// A tile counts as this long when the view cuts nothing off, and its neighbour is drawn then.
static constexpr int wholeTile = 256;
/// From this visibility on a frame waits for the tile.
static constexpr int urgent = 251;

namespace {

/// The view on one axis, in the layer's pixels.
struct ViewSpan {
    float low, high;

    /// -1 when the tile lies before the view, 1 behind it, 0 when they overlap.
    int sideOf(const MapLayerTile::Span& tile) const {
        if (static_cast<float>(tile.high()) < low) return -1;
        return static_cast<float>(tile.low()) > high;
    }

    /// The visibility of an overlapping tile: its pixels in view, to the nearest 32, on top of `inView`.
    int visibilityOf(const MapLayerTile::Span& tile) const {
        const auto from = static_cast<float>(tile.low()), to = static_cast<float>(tile.high());
        if ((from >= low) == (to <= high)) return MapLayerTile::inView + wholeTile;
        return truncated((from >= low ? high - from : to - low) + float{MapLayerTile::inView});
    }

    /// `neighbourOf(side)` is the next tile towards the view from that side.
    int visibilityOf(const MapLayerTile& tile, MapLayerTile::Span MapLayerTile::*axis, auto neighbourOf) const {
        const int side = sideOf(tile.*axis);
        if (side == 0) return visibilityOf(tile.*axis);
        const MapLayerTile* neighbour = neighbourOf(side);
        if (!neighbour || sideOf(neighbour->*axis) != 0) return 0;
        return visibilityOf(neighbour->*axis) - MapLayerTile::inView;
    }
};

}  // namespace

CCKvMapMap* CCKvMapMap::create() {
    auto* layer = autoreleased(new CCKvMapMap);
    // After all that may move the map.
    layer->scheduleUpdateWithPriority(INT_MAX);
    return layer;
}

bool CCKvMapMap::loadLayerFile(const std::string& path) {
    const Data data = FileUtils::getInstance()->getDataFromFile(path);
    if (data.getSize() < 2) return false;
    std::optional<MapLayerInfo> info = MapLayerInfo::parse(data.text(), path.ends_with('x'));
    if (info) _info = std::move(*info);
    return info.has_value();
}

const MapLayerTile* CCKvMapMap::findTile(const std::string& name) const {
    const auto index = _info.indexOf(name);
    return index ? &_info.tiles[*index] : nullptr;
}

int CCKvMapMap::getTargetCount() const {
    return static_cast<int>(std::ranges::count(_info.tiles, Status::ATTACHED, &MapLayerTile::status));
}

int CCKvMapMap::getRenderedTargetCount() const {
    const auto isRendered = [](const MapLayerTile& tile) { return tile.target && tile.visibility > wholeTile; };
    return static_cast<int>(std::ranges::count_if(_info.tiles, isRendered));
}

// --- Tiles come and go ---

bool CCKvMapMap::isServed() const {
    return _map && CCKvMapLayerManager::getInstance()->getMap() == _map;
}

void CCKvMapMap::updateVisibility(const Vec2& position) {
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    if (manager->getLoadAllLayers()) {
        for (MapLayerTile& tile : _info.tiles) tile.visibility = MapLayerTile::inView + wholeTile;
        return;
    }
    const float scale = getScale() * _map->getWorldScale();
    const Vec2 origin = manager->getMapPos() / scale - position / scale;
    const Size window = manager->getVisibleSize();
    const ViewSpan horizontal{origin.x, origin.x + window.width / scale};
    const ViewSpan vertical{origin.y, origin.y + window.height / scale};
    for (MapLayerTile& tile : _info.tiles) {
        const auto inRow = [&](int side) { return _info.tileAt(tile.row, tile.column - side); };
        const auto inColumn = [&](int side) { return _info.tileAt(tile.row + side, tile.column); };
        tile.visibility = horizontal.visibilityOf(tile, &MapLayerTile::horizontal, inRow);
        if (tile.visibility == 0) continue;
        tile.visibility = std::min(tile.visibility, vertical.visibilityOf(tile, &MapLayerTile::vertical, inColumn));
    }
}

void CCKvMapMap::updateTiles(const Vec2& position) {
    // A cached picture arrives inside its request, and its arrival leads here again.
    if (_updatingTiles || !isServed()) return;
    _updatingTiles = true;
    updateVisibility(position);
    const int scope = CCKvMapSceneManager::getInstance()->getDisplayScope();
    for (MapLayerTile& tile : _info.tiles) {
        if (tile.visibility <= scope) {
            if (tile.target) unloadTile(tile);
        } else if (tile.status == Status::NOT_LOADED) {
            tile.status = Status::REQUESTED;
            CCKvMapLayerManager::getInstance()->requestTexture(tile.name, _map->tileKeyOf(tile.name));
        }
        if (tile.target) tile.target->setNearView(tile.visibility >= wholeTile);
    }
    _updatingTiles = false;
}

void CCKvMapMap::update(float) {
    if (!_canVisit || !isServed()) return;
    const RefPtr<CCKvMap> map = _map;  // Scripts may hear of a tile, and leave.
    for (MapLayerTile& tile : _info.tiles) {
        if (tile.target || tile.visibility < urgent) continue;
        if (map->getLoadState() != FirstLoad::LOADED) return;
        if (!CCKvMapLayerManager::getInstance()->loadTextureSync(tile.name)) continue;
        attachTile(tile);
        map->onTileReady(tile.name);
    }
}

void CCKvMapMap::attachTileByName(const std::string& name) {
    if (const auto index = _info.indexOf(name)) attachTile(_info.tiles[*index]);
}

/// Moves the centre of a picture so far that it ends inside the layer.
static float inside(int centre, float picture, int layer) {
    if (centre < picture * 0.5f) return picture * 0.5f;
    return std::min<float>(centre, layer - picture * 0.5f);
}

void CCKvMapMap::attachTile(MapLayerTile& tile) {
    Texture2D* texture = CCKvMapLayerManager::getInstance()->getTexture(tile.name);
    if (tile.target || !texture) return;
    const Size size = texture->getContentSize();
    tile.target = RefPtr<KvMapLayerTarget>::adopt(new KvMapLayerTarget(texture));
    tile.target->setPosition(inside(tile.horizontal.centre, size.width, _info.width),
                             inside(tile.vertical.centre, size.height, _info.height));
    tile.target->setScale(_director->getContentScaleFactor());
    addChild(tile.target, tile.z);
    tile.status = Status::ATTACHED;
}

void CCKvMapMap::unloadTile(MapLayerTile& tile) {
    if (const RefPtr<KvMapLayerTarget> target = std::exchange(tile.target, nullptr)) {
        removeChild(target);
        CCKvMapLayerManager::getInstance()->unloadTexture(tile.name);
    }
    tile.status = Status::NOT_LOADED;
    tile.visibility = 0;
}

void CCKvMapMap::unloadTileAt(int index) {
    if (index >= 0 && index < std::ssize(_info.tiles)) unloadTile(_info.tiles[index]);
}

void CCKvMapMap::unloadTilesExcept(const std::map<std::string, bool>& names) {
    for (MapLayerTile& tile : _info.tiles) {
        if (!names.contains(tile.name)) unloadTile(tile);
    }
}

// --- Drawing ---

void CCKvMapMap::setCanVisit(bool canVisit) {
    // The map may have moved while visits passed it by.
    if (canVisit && !_canVisit) markTransformDirty();
    _canVisit = canVisit;
}

void CCKvMapMap::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (_canVisit) Node::visit(renderer, parentTransform, parentFlags);
}

}  // namespace engine

#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"
#include "map/tiles/CCKvMapLayerManager.h"
#include "map/tiles/CCKvMapMap.h"

namespace engine {

// The first load: the tiles round the place where the hero starts are counted as they arrive, and scripts hear of each.
// They may answer by leaving the map or by starting another first load, so they are told last.

static constexpr std::chrono::seconds loadTimeOut{8};
static constexpr int framesBetweenLayerUpdates = 10;
/// In a key: where the background's tiles begin, and how many tiles there can be in all.
static constexpr uint32_t firstBackgroundIndex = 10000, keysPerMap = 0x10000;

/// The first and the last of `count` columns, or rows, in a window round `centre`. Tiles are taken to have 256 pixels.
static std::pair<int, int> tilesAround(float centre, float window, float layerScale, int count) {
    const auto inTiles = [layerScale](float length) { return length * (1.0f / 256) / layerScale; };
    const int first = truncated(inTiles(centre - 0.5f * window));
    if (first <= 0) return {0, truncated(inTiles(window + 255))};
    const int last = truncated(inTiles(centre + 0.5f * window - 1));
    if (last < count - 1) return {first, last};
    return {truncated(static_cast<float>(count - 1) - inTiles(window + 255)), count - 1};
}

void CCKvMap::selectFirstTiles(const Vec2& start) {
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const Size window = manager->getVisibleSize();
    const Vec2 centre = Vec2(start.x, getMapSize().height - start.y) - manager->getMapPos();  // Rows count downwards.
    const float worldScale = getWorldScale(), scale = _mapLayer->getScale();
    const auto columns = tilesAround(centre.x, window.width / worldScale, scale, _mapLayer->getInfo().columns);
    const auto rows = tilesAround(centre.y, window.height / worldScale, scale, _mapLayer->getInfo().rows);

    const auto select = [&](const CCKvMapMap& layer, const Vec2& shift) {
        const auto isAmong = [](int index, std::pair<int, int> range, float shift) {
            return index >= range.first - shift && index <= range.second - shift;
        };
        TileSet chosen;
        for (const MapLayerTile& tile : layer.getInfo().tiles) {
            const bool isNear = isAmong(tile.column, columns, shift.x) && isAmong(tile.row, rows, shift.y);
            if (isNear || manager->getLoadAllLayers()) chosen.emplace(tile.name, false);
        }
        return chosen;
    };
    _firstTiles = select(*_mapLayer, {});
    _firstBackgroundTiles = select(*_backgroundLayer, getBGPosition());
    _loadedCount = 0;
}

void CCKvMap::initView(const Vec2& start) {
    // A map that was left, or never entered, must not take the tile loader from the one that is shown.
    if (_scene) {
        selectFirstTiles(start);
        CCKvMapLayerManager::getInstance()->setMap(this);
        _loadState = LoadState::SELECTED;
        _loadStart = now();
    }
    if (_parent) _parent->setAnchorPoint({0, 0});
    setPosition(exactViewOn(start));
}

void CCKvMap::resetViewAt(const Vec2& position) {
    initView(position);
    _mapLayer->unloadTilesExcept(_firstTiles);
    _backgroundLayer->unloadTilesExcept(_firstBackgroundTiles);
}

void CCKvMap::update(float) {
    const RefPtr<CCKvMap> self = this;
    if (_loadState == LoadState::SELECTED) requestFirstTiles();
    if (_loadState == LoadState::LOADING && now() - _loadStart >= loadTimeOut) finishLoading();
    // The window may have grown, or a scale changed.
    if (++_framesSinceLayerUpdate < framesBetweenLayerUpdates) return;
    _framesSinceLayerUpdate = 0;
    updateLayers();
}

void CCKvMap::requestFirstTiles() {
    if (_firstTiles.empty()) return finishLoading();
    _loadState = LoadState::LOADING;
    // A cached picture arrives inside its request.
    for (const TileSet& tiles : {_firstTiles, _firstBackgroundTiles}) {
        for (const auto& [name, arrived] : tiles) {
            if (_loadState < LoadState::LOADING) return;
            CCKvMapLayerManager::getInstance()->requestFirstLoadTexture(name, tileKeyOf(name));
        }
    }
}

void CCKvMap::finishLoading() {
    _loadState = LoadState::LOADED;
    updateLayers();
    CCKvMapSceneManager::getInstance()->notifyMapLoading(0, 1);
}

void CCKvMap::onTileReady(const std::string& tileName) {
    if (_loadState == LoadState::IDLE) return;
    _backgroundLayer->attachTileByName(tileName);
    _mapLayer->attachTileByName(tileName);
    const auto counted = _firstTiles.find(tileName);
    if (counted == _firstTiles.end() || std::exchange(counted->second, true)) return;
    if (++_loadedCount == _firstTiles.size()) return finishLoading();
    const double progress = static_cast<double>(_loadedCount) / static_cast<double>(_firstTiles.size());
    CCKvMapSceneManager::getInstance()->notifyMapLoading(0, static_cast<float>(progress));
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

}  // namespace engine

#include "map/tiles/FirstLoad.h"

#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"
#include "map/tiles/CCKvMapLayerManager.h"
#include "map/tiles/CCKvMapMap.h"

namespace engine {

static constexpr std::chrono::seconds loadTimeOut{8};

/// The first and the last of `count` columns, or rows, in a window round `centre`. Tiles are taken to have 256 pixels.
static std::pair<int, int> tilesAround(float centre, float window, float layerScale, int count) {
    const auto inTiles = [layerScale](float length) { return length * (1.0f / 256) / layerScale; };
    const int first = truncated(inTiles(centre - 0.5f * window));
    if (first <= 0) return {0, truncated(inTiles(window + 255))};
    const int last = truncated(inTiles(centre + 0.5f * window - 1));
    if (last < count - 1) return {first, last};
    return {truncated(static_cast<float>(count - 1) - inTiles(window + 255)), count - 1};
}

void FirstLoad::begin(const Vec2& start) {
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const CCKvMapMap& mapLayer = *_map.getMapLayer();
    const Size window = _map.getViewRect().size;
    const Vec2 centre = Vec2(start.x, _map.getMapSize().height - start.y) - manager->getMapPos();  // Rows count down.
    const auto columns = tilesAround(centre.x, window.width, mapLayer.getScale(), mapLayer.getInfo().columns);
    const auto rows = tilesAround(centre.y, window.height, mapLayer.getScale(), mapLayer.getInfo().rows);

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
    _tiles = select(mapLayer, {});
    _backgroundTiles = select(*_map.getBGLayer(), _map.getBGPosition());
    _arrived = 0;
    _start = CCKvMap::now();
    _state = SELECTED;
}

void FirstLoad::update() {
    if (_state == SELECTED) requestTiles();
    if (_state == LOADING && CCKvMap::now() - _start >= loadTimeOut) finish();
}

void FirstLoad::requestTiles() {
    if (_tiles.empty()) return finish();
    _state = LOADING;
    // A cached picture arrives inside its request.
    for (const TileSet& tiles : {_tiles, _backgroundTiles}) {
        for (const auto& [name, arrived] : tiles) {
            if (_state < LOADING) return;
            CCKvMapLayerManager::getInstance()->requestFirstLoadTexture(name, _map.tileKeyOf(name));
        }
    }
}

void FirstLoad::onTileReady(const std::string& tileName) {
    const auto counted = _tiles.find(tileName);
    if (counted == _tiles.end() || std::exchange(counted->second, true)) return;
    if (++_arrived == _tiles.size()) return finish();
    const double progress = static_cast<double>(_arrived) / static_cast<double>(_tiles.size());
    CCKvMapSceneManager::getInstance()->notifyMapLoading(0, static_cast<float>(progress));
}

void FirstLoad::finish() {
    _state = LOADED;
    _map.updateLayers();
    CCKvMapSceneManager::getInstance()->notifyMapLoading(0, 1);
}

void FirstLoad::unloadOtherTiles() {
    _map.getMapLayer()->unloadTilesExcept(_tiles);
    _map.getBGLayer()->unloadTilesExcept(_backgroundTiles);
}

}  // namespace engine

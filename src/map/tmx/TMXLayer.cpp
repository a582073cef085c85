#include "map/tmx/TMXLayer.h"

#include "base/StringUtils.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "base/valueOf.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Director.h"
#include "sprites/Sprite.h"

namespace engine::experimental {

using enum TMXOrientation;

TMXLayer::TMXLayer() = default;
TMXLayer::~TMXLayer() = default;

TMXLayer* TMXLayer::create(const TMXTilesetInfo& tileset, TMXLayerInfo info, const TMXMapInfo& map) {
    auto* layer = autoreleased(new TMXLayer);
    layer->_tileset = tileset;
    layer->_texture = TextureCache::getInstance()->addImage(tileset.sourceImage);
    if (layer->_texture) layer->_tileset.imageSize = layer->_texture->getContentSizeInPixels();
    if (!layer->_texture || layer->_tileset.columns() == 0) {
        log("Error: the TMX layer \"%s\" is left out: its picture \"%s\" is missing or narrower than a tile",
            info.name.c_str(), tileset.sourceImage.c_str());
        return nullptr;
    }
    // Smoothing would take colour from the neighbours in the picture.
    layer->_texture->setAliasTexParameters();
    layer->setOpacity(info.opacity);
    layer->setCascadeOpacityEnabled(true);
    layer->_info = std::move(info);
    layer->placeInMap(map);
    layer->chooseProgram();
    return layer;
}

void TMXLayer::placeInMap(const TMXMapInfo& map) {
    _mapTileSize = map.tileSize;
    _orientation = map.orientation;
    const float w = _mapTileSize.width / _director->getContentScaleFactor();
    const float h = _mapTileSize.height / _director->getContentScaleFactor();
    const float top = (_info.rows - 1) * h;
    const auto setAxes = [this](const Vec2& nextColumn, const Vec2& nextRow, const Vec2& firstTile) {
        _tileToNode.setColumn(0, nextColumn.x, nextColumn.y, 0, 0);
        _tileToNode.setColumn(1, nextRow.x, nextRow.y, 0, 0);
        _tileToNode.setColumn(3, firstTile.x, firstTile.y, 0, 1);
    };
    if (_orientation == ORTHOGONAL) setAxes({w, 0}, {0, -h}, {0, top});
    if (_orientation == ISOMETRIC) setAxes({w / 2, -h / 2}, {-w / 2, -h / 2}, {(_info.columns - 1) * w / 2, top});
    if (_orientation == HEXAGONAL) setAxes({0.8660254f * h, -h / 2}, {0, -h}, {0, top});
    setContentSize({_info.columns * w, _info.rows * h});
    if (_orientation == ORTHOGONAL || _orientation == ISOMETRIC) {
        setPosition(positionForTile(_info.offset) - positionForTile({0, 0}));
    } else {
        logDebugError("FastTMX does not support type %d", static_cast<int>(_orientation));
    }
}

void TMXLayer::chooseProgram() {
    const Value vertexZ = getProperty("cc_vertexz");
    _automaticVertexZ = vertexZ.asString() == "automatic";
    if (!_automaticVertexZ) {
        _vertexZ = vertexZ.asInt();
        return setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_TEXTURE_COLOR));
    }
    // Tiles at different depths must not hide each other with their transparent parts.
    GLProgram* program = GLProgramCache::getInstance()->getGLProgram(ProgramKey::POSITION_TEXTURE_COLOR_ALPHA_TEST);
    setGLProgramState(GLProgramState::create(program));
    _glProgramState->setUniformFloat("CC_alpha_value", getProperty("cc_alpha_func").asFloat());
}

std::string TMXLayer::getDescription() const {
    return StringUtils::format("<FastTMXLayer | tag = %d, size = %d,%d>", _tag, _info.columns, _info.rows);
}

Value TMXLayer::getProperty(const std::string& name) const {
    return valueOf(_info.properties, name);
}

// --- Places ---

Vec2 TMXLayer::positionForTile(const Vec2& coordinate) const {
    Vec3 position(coordinate.x, coordinate.y, 0);
    _tileToNode.transformPoint(&position);
    return {position.x, position.y};
}

int TMXLayer::indexOf(const Vec2& coordinate) const {
    const Cell tile{truncated(std::floor(coordinate.x)), truncated(std::floor(coordinate.y))};
    return allTiles().contains(tile) ? tile.y * _info.columns + tile.x : -1;
}

int TMXLayer::vertexZForTile(Cell tile) const {
    if (!_automaticVertexZ) return _vertexZ;
    if (_orientation == ISOMETRIC) return tile.x + tile.y - (_info.columns + _info.rows);
    return _orientation == ORTHOGONAL ? tile.y - _info.rows : 0;
}

// --- Single tiles ---

uint32_t TMXLayer::gidAt(int index) const {
    if (index < 0) return 0;
    const auto shown = _sprites.find(index);
    return shown == _sprites.end() ? _info.tiles[index] : shown->second.gid;
}

uint32_t TMXLayer::getTileGIDAt(const Vec2& coordinate, uint32_t* flags) const {
    const uint32_t gid = gidAt(indexOf(coordinate));
    if (flags) *flags = gid & ~TileGid::ID_BITS;
    return gid & TileGid::ID_BITS;
}

void TMXLayer::storeGid(int index, uint32_t gid) {
    _info.tiles[index] = gid;
    _shownTiles.reset();
    // An empty tile keeps its quad, which is just not drawn.
    if (gid == 0 || _quadNumbers.empty()) return;
    if (_quadNumbers[index] < 0) return _quadNumbers.clear();
    _mesh.replaceQuad(_quadNumbers[index], quadOf(index));
}

void TMXLayer::setTileGID(uint32_t gid, const Vec2& coordinate, uint32_t flags) {
    gid = gid & TileGid::ID_BITS ? gid | flags : 0;
    const int index = indexOf(coordinate);
    if (index < 0 || gid == gidAt(index)) return;
    const auto shown = _sprites.find(index);
    if (shown == _sprites.end()) return storeGid(index, gid);
    Sprite* sprite = shown->second.sprite;
    if (gid == 0) return removeChild(sprite);
    const uint32_t before = std::exchange(shown->second.gid, gid);
    sprite->setTextureRect(textureRectOf(gid));
    reorderChild(sprite, index);
    if ((gid | before) & ~TileGid::ID_BITS) configureTileSprite(*sprite, tileOf(index), gid);
}

// --- Tiles as sprites ---

Rect TMXLayer::textureRectOf(uint32_t gid) const {
    const Rect pixels = _tileset.tileRectForGID(gid);
    const float scale = _director->getContentScaleFactor();
    return {pixels.origin / scale, {pixels.size.width / scale, pixels.size.height / scale}};
}

Sprite* TMXLayer::getTileAt(const Vec2& coordinate) {
    const int index = indexOf(coordinate);
    const uint32_t gid = gidAt(index);
    if (gid == 0) return nullptr;
    if (const auto shown = _sprites.find(index); shown != _sprites.end()) return shown->second.sprite;
    Sprite* sprite = Sprite::createWithTexture(_texture, textureRectOf(gid));
    configureTileSprite(*sprite, tileOf(index), gid);
    addChild(sprite, index, index);
    _sprites.emplace(index, TileSprite{sprite, gid});
    storeGid(index, 0);
    return sprite;
}

void TMXLayer::configureTileSprite(Sprite& sprite, Cell tile, uint32_t gid) const {
    const bool horizontal = gid & TileGid::FLIPPED_HORIZONTALLY, vertical = gid & TileGid::FLIPPED_VERTICALLY;
    const bool diagonal = gid & TileGid::FLIPPED_DIAGONALLY;
    // Mirroring on the diagonal takes a quarter turn about the middle.
    const Size& size = sprite.getContentSize();
    sprite.setAnchorPoint(diagonal ? Vec2(0.5f, 0.5f) : Vec2());
    sprite.setPosition(cornerOf(tile) + (diagonal ? Vec2(size.height, size.width) / 2 : Vec2()));
    sprite.setRotation(!diagonal ? 0 : horizontal ? 90 : 270);
    sprite.setFlippedX(diagonal ? horizontal == vertical : horizontal);
    sprite.setFlippedY(!diagonal && vertical);
    sprite.setPositionZ(static_cast<float>(vertexZForTile(tile)));
}

void TMXLayer::forgetSprite(const Node* child) {
    // Not by its tag: scripts may have changed that.
    std::erase_if(_sprites, [child](const auto& entry) { return entry.second.sprite == child; });
}

void TMXLayer::removeChild(Node* child, bool cleanup) {
    forgetSprite(child);
    Node::removeChild(child, cleanup);
}

void TMXLayer::destroyChild(Node* child) {
    forgetSprite(child);
    Node::destroyChild(child);
}

void TMXLayer::removeAllChildrenWithCleanup(bool cleanup) {
    _sprites.clear();
    Node::removeAllChildrenWithCleanup(cleanup);
}

}  // namespace engine::experimental

#pragma once

#include <deque>

#include "map/tmx/TMXMapInfo.h"
#include "map/tmx/TileMesh.h"
#include "renderer/commands/PrimitiveCommand.h"
#include "scene/Node.h"

namespace engine {
class Sprite;
class Texture2D;
}  // namespace engine

namespace engine::experimental {

/// One layer of a TMX map, drawn from one picture. All its tiles are quads in one buffer, of which those in view are
/// drawn, with one command for each vertex Z. A tile that is asked for as a sprite leaves the buffer.
///
/// Tile coordinates are (column, row) from the top left. Outside the layer there is no tile, and nothing changes.
class TMXLayer : public Node {
public:
    /// Null, with a log line, when the tileset's picture is missing or holds no tile. The layer must have its tiles.
    static TMXLayer* create(const TMXTilesetInfo& tileset, TMXLayerInfo layer, const TMXMapInfo& map);
    /// Without tiles.
    TMXLayer();
    std::string getDescription() const override;

    const std::string& getLayerName() const { return _info.name; }
    /// In tiles.
    Size getLayerSize() const { return Size(_info.columns, _info.rows); }
    /// In pixels.
    const Size& getMapTileSize() const { return _mapTileSize; }
    /// Empty for an unknown name.
    Value getProperty(const std::string& name) const;
    /// The lower left corner of the tile.
    Vec2 positionForTile(const Vec2& coordinate) const;

    /// Without the flip bits: `flags` gets those.
    uint32_t getTileGIDAt(const Vec2& coordinate, uint32_t* flags = nullptr) const;
    /// 0 removes the tile.
    void setTileGID(uint32_t gid, const Vec2& coordinate, uint32_t flags = 0);
    void removeTileAt(const Vec2& coordinate) { setTileGID(0, coordinate); }
    /// Null for an empty tile. When the sprite is taken from the layer, the tile is empty.
    Sprite* getTileAt(const Vec2& coordinate);

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;
    void removeChild(Node* child, bool cleanup = true) override;
    void destroyChild(Node* child) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;

private:
    struct TileSprite {
        Sprite* sprite;  // A child; forgotten when it is removed.
        uint32_t gid;
    };
    struct Command : PrimitiveCommand {
        RefPtr<Primitive> primitive;
    };

    ~TMXLayer() override;
    void placeInMap(const TMXMapInfo& map);
    void chooseProgram();

    /// -1 outside the layer.
    int indexOf(const Vec2& coordinate) const;
    Cell tileOf(int index) const { return {index % _info.columns, index / _info.columns}; }
    Vec2 cornerOf(Cell tile) const { return positionForTile(Vec2(tile.x, tile.y)); }
    int vertexZForTile(Cell tile) const;
    uint32_t gidAt(int index) const;
    void storeGid(int index, uint32_t gid);
    Rect textureRectOf(uint32_t gid) const;
    void configureTileSprite(Sprite& sprite, Cell tile, uint32_t gid) const;
    void forgetSprite(const Node* child);

    // TMXLayerDrawing.cpp
    TexturedQuad quadOf(int index) const;
    void rebuildQuads();
    void updateMeshOpacity();
    CellRect allTiles() const { return {{0, 0}, {_info.columns - 1, _info.rows - 1}}; }
    CellRect tilesInView(const Mat4& transform) const;
    std::vector<TileMesh::DrawRange> rangesOf(const CellRect& tiles) const;

    TMXLayerInfo _info;
    TMXTilesetInfo _tileset;
    RefPtr<Texture2D> _texture;
    Size _mapTileSize;
    TMXOrientation _orientation = TMXOrientation::ORTHOGONAL;
    Mat4 _tileToNode;
    int _vertexZ = 0;
    bool _automaticVertexZ = false;
    std::unordered_map<int, TileSprite> _sprites;  // By the tile's index.

    TileMesh _mesh;
    /// For each tile; -1 for one that was empty when the mesh was made. Empty while the mesh has to be made anew.
    std::vector<int> _quadNumbers;
    std::optional<uint8_t> _meshOpacity;
    /// The tiles that the ranges were made for; nothing when one has changed since.
    std::optional<CellRect> _shownTiles;
    std::vector<TileMesh::DrawRange> _ranges;
    std::deque<Command> _commands;
};

}  // namespace engine::experimental

#include <algorithm>
#include <cmath>

#include "map/tmx/TMXLayer.h"
#include "math/AffineTransform.h"
#include "math/Vec4.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"
#include "scene/frameCommand.h"

namespace engine::experimental {

// From GIDs to quads, and from the view to the quads that are drawn.

TexturedQuad TMXLayer::quadOf(int index) const {
    const uint32_t gid = _info.tiles[index];
    const bool diagonal = gid & TileGid::FLIPPED_DIAGONALLY;
    Size size = textureRectOf(gid).size;
    if (diagonal) std::swap(size.width, size.height);
    const Vec2 corner = cornerOf(tileOf(index));
    float left = corner.x, right = left + size.width, bottom = corner.y, top = bottom + size.height;
    if (gid & TileGid::FLIPPED_HORIZONTALLY) std::swap(left, right);
    if (gid & TileGid::FLIPPED_VERTICALLY) std::swap(bottom, top);

    const Rect picture = _tileset.tileRectForGID(gid);
    const auto z = static_cast<float>(vertexZForTile(tileOf(index)));
    const auto vertex = [&](float x, float y, float pictureX, float pictureY) {
        const Vec2 inTexture(pictureX / _texture->getPixelsWide(), pictureY / _texture->getPixelsHigh());
        return TexturedVertex{{x, y, z}, Color4B::WHITE, inTexture};
    };
    TexturedQuad quad{
        .topLeft = vertex(left, top, picture.getMinX(), picture.getMinY()),
        .bottomLeft = vertex(left, bottom, picture.getMinX(), picture.getMaxY()),
        .topRight = vertex(right, top, picture.getMaxX(), picture.getMinY()),
        .bottomRight = vertex(right, bottom, picture.getMaxX(), picture.getMaxY()),
    };
    if (diagonal) std::swap(quad.bottomLeft.texCoords, quad.topRight.texCoords);
    return quad;
}

void TMXLayer::rebuildQuads() {
    std::vector<TexturedQuad> quads;
    quads.reserve(_info.tiles.size() - std::ranges::count(_info.tiles, 0u));
    _quadNumbers.assign(_info.tiles.size(), -1);
    for (int index = 0; index < std::ssize(_info.tiles); ++index) {
        if (_info.tiles[index] == 0) continue;
        _quadNumbers[index] = static_cast<int>(quads.size());
        quads.push_back(quadOf(index));
    }
    _mesh.setQuads(quads);
    _meshOpacity.reset();
}

void TMXLayer::updateMeshOpacity() {
    if (std::exchange(_meshOpacity, _displayedOpacity) == _displayedOpacity) return;
    const uint8_t opacity = _displayedOpacity, light = _texture->hasPremultipliedAlpha() ? opacity : 255;
    _mesh.setColor({light, light, light, opacity});
}

/// What the window shows of the node's space between two depths; nothing when that has no end, as towards a horizon.
static std::optional<Rect> shownBetween(const Mat4& nodeToWindow, float lowZ, float highZ) {
    const Mat4 windowToNode = nodeToWindow.getInversed();
    const auto unproject = [&](const Vec2& corner, float depth) {
        Vec4 point(corner.x, corner.y, depth, 1);
        windowToNode.transformVector(&point);
        return Vec3(point.x, point.y, point.z) / point.w;
    };
    std::optional<Rect> shown;
    for (const Vec2& corner : {Vec2(-1, -1), Vec2(1, -1), Vec2(-1, 1), Vec2(1, 1)}) {
        const Vec3 near = unproject(corner, -1), ray = unproject(corner, 1) - near;
        for (const float z : {lowZ, highZ}) {
            const float along = (z - near.z) / ray.z;
            if (!(along >= 0) || !std::isfinite(along)) return std::nullopt;
            const Rect point(near.x + ray.x * along, near.y + ray.y * along, 0, 0);
            shown = shown.value_or(point).unionWithRect(point);
        }
    }
    return shown;
}

CellRect TMXLayer::tilesInView(const Mat4& transform) const {
    const CellRect all = allTiles();
    const std::optional<Rect> shown = shownBetween(_director->getMatrix(Director::MATRIX_STACK_PROJECTION) * transform,
                                                   vertexZForTile(all.low), vertexZForTile(all.high));
    if (!shown) return all;
    // A tile reaches up and to the right from its corner, and may be larger than the map's grid.
    const float reach =
        std::max(_tileset.tileSize.width, _tileset.tileSize.height) / _director->getContentScaleFactor();
    const Rect corners(shown->origin - Vec2(reach, reach), {shown->size.width + reach, shown->size.height + reach});
    const Rect tiles = RectApplyTransform(corners, _tileToNode.getInversed());
    return {{std::max(truncated(tiles.getMinX()), 0), std::max(truncated(tiles.getMinY()), 0)},
            {std::min(truncated(std::ceil(tiles.getMaxX())), all.high.x),
             std::min(truncated(std::ceil(tiles.getMaxY())), all.high.y)}};
}

std::vector<TileMesh::DrawRange> TMXLayer::rangesOf(const CellRect& tiles) const {
    TileMesh::Choice choice;
    for (int y = tiles.low.y; y <= tiles.high.y; ++y) {
        for (int x = tiles.low.x; x <= tiles.high.x; ++x) {
            const int index = y * _info.columns + x;
            if (_info.tiles[index] != 0) choice[vertexZForTile({x, y})].push_back(_quadNumbers[index]);
        }
    }
    return _mesh.makeRanges(choice);
}

void TMXLayer::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (!_texture) return;
    if (_quadNumbers.empty()) rebuildQuads();
    updateMeshOpacity();
    // What a render texture will show of it isn't known yet.
    const CellRect tiles = renderer->isTransientMode() ? allTiles() : tilesInView(transform);
    if (_shownTiles != tiles) _ranges = rangesOf(tiles);
    _shownTiles = tiles;

    const BlendFunc blend = BlendFunc::ofPicture(_texture->hasPremultipliedAlpha());
    for (size_t i = 0; i < _ranges.size(); ++i) {
        if (i == _commands.size()) _commands.emplace_back();
        Command& command = frameCommand(*renderer, _commands[i], *this, flags);
        command.primitive = _ranges[i].primitive;
        command.init(static_cast<float>(_ranges[i].z), _texture->getName(), _glProgramState, blend, command.primitive,
                     transform, flags);
        renderer->addCommand(&command);
    }
}

}  // namespace engine::experimental

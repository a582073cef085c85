#include "sprites/sliced/SlicedImage.h"

#include "scene/Director.h"

namespace engine::extension {

/// A frame's offset leads from the middle of the whole picture to that of the trimmed one.
static SliceAxis::Picture cut(float length, float trimmedLength, float offset, float centreStart, float centreLength) {
    return {length, (length - trimmedLength) / 2 + offset, trimmedLength, centreStart, centreLength};
}

SlicedImage::SlicedImage(const SpriteFrame& frame, const Rect& centre, const Size& size, bool tiledX, bool tiledY)
    : _frame(frame),
      _pixelsPerPoint(Director::getInstance()->getContentScaleFactor()),
      _x(cut(frame.getOriginalSize().width, frame.getRect().size.width, frame.getOffset().x, centre.origin.x,
             centre.size.width),
         size.width, tiledX),
      _y(cut(frame.getOriginalSize().height, frame.getRect().size.height, frame.getOffset().y,
             frame.getOriginalSize().height - centre.origin.y - centre.size.height, centre.size.height),
         size.height, tiledY) {}

bool SlicedImage::fitsOneMesh() const {
    // With both caps, and no vertex shared: that many quads always fit.
    const double columns = _x.countTiles() + 2, rows = _y.countTiles() + 2;
    return columns * rows <= maxBatchQuads;
}

Vec2 SlicedImage::toTexture(float x, float y) const {
    const Rect& rect = _frame.getRectInPixels();
    x *= _pixelsPerPoint;
    y *= _pixelsPerPoint;
    return rect.origin + (_frame.isRotated() ? Vec2(y, x) : Vec2(x, rect.size.height - y));
}

static std::vector<uint16_t> indicesOfGrid(const std::vector<SliceAxis::Line>& columns,
                                           const std::vector<SliceAxis::Line>& rows) {
    std::vector<uint16_t> indices;
    indices.reserve(columns.size() * rows.size() * 6);
    for (size_t row = 0; row < rows.size(); ++row) {
        for (size_t column = 0; column < columns.size(); ++column) {
            if (!rows[row].endsStrip || !columns[column].endsStrip) continue;
            const size_t topRight = row * columns.size() + column, bottomRight = topRight - columns.size();
            for (const size_t index :
                 {topRight - 1, bottomRight - 1, topRight, bottomRight, topRight, bottomRight - 1}) {
                indices.push_back(static_cast<uint16_t>(index));
            }
        }
    }
    return indices;
}

bool SlicedImage::makeMesh(PolygonInfo& polygon) const {
    const bool hasTiles = fitsOneMesh();
    const std::vector<SliceAxis::Line> columns = _x.makeLines(hasTiles || !_x.isTiled());
    const std::vector<SliceAxis::Line> rows = _y.makeLines(hasTiles || !_y.isTiled());
    const Texture2D& texture = *_frame.getTexture();
    const float fullSize = _frame.isLowRes() ? 2 : 1;
    const float width = static_cast<float>(texture.getPixelsWide()) * fullSize;
    const float height = static_cast<float>(texture.getPixelsHigh()) * fullSize;

    std::vector<TexturedVertex> vertices;
    vertices.reserve(columns.size() * rows.size());
    for (const SliceAxis::Line& row : rows) {
        for (const SliceAxis::Line& column : columns) {
            const Vec2 pixel = toTexture(column.source, row.source);
            vertices.push_back({{column.place, row.place, 0}, Color4B::WHITE, {pixel.x / width, pixel.y / height}});
        }
    }
    return polygon.setMesh(std::move(vertices), indicesOfGrid(columns, rows));
}

/// Null for a slice that has no picture.
ScaleSpriteUnit* SlicedImage::makePiece(int column, int row) const {
    const SliceAxis::Line &left = _x.getStart(column), &right = _x.getStart(column + 1);
    const SliceAxis::Line &bottom = _y.getStart(row), &top = _y.getStart(row + 1);
    const Size pixels((right.source - left.source) * _pixelsPerPoint, (top.source - bottom.source) * _pixelsPerPoint);
    if (pixels.width <= 0 || pixels.height <= 0) return nullptr;

    const bool rotated = _frame.isRotated();
    const Rect rect(toTexture(left.source, rotated ? bottom.source : top.source), pixels);
    SpriteFrame* frame = SpriteFrame::createWithTexture(_frame.getTexture(), rect, rotated, {}, pixels);
    frame->setLowRes(_frame.isLowRes());
    ScaleSpriteUnit* piece = ScaleSpriteUnit::createWithSpriteFrame(frame);
    piece->prepare(column == 1 && _x.isTiled(), row == 1 && _y.isTiled());
    piece->fill({left.place, bottom.place, right.place - left.place, top.place - bottom.place});
    return piece;
}

std::vector<RefPtr<ScaleSpriteUnit>> SlicedImage::makePieces() const {
    std::vector<RefPtr<ScaleSpriteUnit>> pieces;
    if (fitsOneMesh()) return pieces;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const bool isTiled = (column == 1 && _x.isTiled()) || (row == 1 && _y.isTiled());
            if (ScaleSpriteUnit* piece = isTiled ? makePiece(column, row) : nullptr) pieces.emplace_back(piece);
        }
    }
    return pieces;
}

}  // namespace engine::extension

#include "sprites/TextureGrid.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "renderer/gl.h"
#include "renderer/image/Image.h"
#include "renderer/image/pixels.h"
#include "renderer/image/textureDecoders.h"
#include "renderer/textures/imageLoading.h"
#include "sprites/SpriteFrame.h"

namespace engine {

TextureGrid::~TextureGrid() {
    log("TextureGrid released.");
}

bool TextureGrid::initWithGridPixelSize(int width, int height, int columnPixelWidth, int rowPixelHeight,
                                        PixelFormat format) {
    if (_initialized) {
        logError("TextureGrid has already been intialized, should not initialize it again");
        return false;
    }
    _initialized = true;
    const PixelFormatInfo* info = getPixelFormatInfo(format);
    if (!info || info->compressed) {
        logError("Found invalid pixelFormat when creating a texture grid");
        return false;
    }
    // A grid point has a byte for each index.
    constexpr int mostCells = 256;
    const bool isDivisible = columnPixelWidth > 0 && rowPixelHeight > 0;
    if (!isDivisible || width / columnPixelWidth > mostCells || height / rowPixelHeight > mostCells) {
        logError("ERROR: TextureGrid of %d x %d pixels can't have cells of %d x %d", width, height, columnPixelWidth,
                 rowPixelHeight);
        return false;
    }
    if (!initWithData(nullptr, 0, format, width, height, Size(width, height))) {
        logError("Failed to generate texture when creating a texture grid.");
        return false;
    }
    setPremultipliedAlpha(true);
    setTexParameters({GL_NEAREST, GL_LINEAR, GL_CLAMP_TO_EDGE, GL_CLAMP_TO_EDGE});

    _columnPixelWidth = columnPixelWidth;
    _rowPixelHeight = rowPixelHeight;
    _columnsCount = width / columnPixelWidth;
    _rowsCount = height / rowPixelHeight;
    for (int column = 0; column < _columnsCount; ++column) {
        for (int row = 0; row < _rowsCount; ++row) {
            _freeGridPoints.push_back({static_cast<uint8_t>(column), static_cast<uint8_t>(row)});
        }
    }
    return true;
}

bool TextureGrid::canHoldImage(const Image& image) const {
    return image.getWidth() <= _columnPixelWidth && image.getHeight() <= _rowPixelHeight;
}

TextureGrid::GridPoint TextureGrid::popFreeGridPoint() {
    const GridPoint cell = _freeGridPoints.back();
    _freeGridPoints.pop_back();
    return cell;
}

/// DDS pictures stay compressed where the card takes them so, but a cell needs their pixels.
static bool decompress(const Image& image, Image& plain) {
    const int width = image.getWidth(), height = image.getHeight();
    Data pixels = Data::allocate(int64_t{width} * height * 4);
    if (pixels.isNull()) return false;
    decodeS3TC(image.getData(), width, height, image.getRenderFormat(), pixels.getBytes());
    return plain.initWithRawData(std::move(pixels), width, height, image.hasPremultipliedAlpha());
}

bool TextureGrid::insertImage(const Image& image, GridPoint cell) {
    if (!canHoldImage(image)) return false;
    if (image.isCompressed()) {
        Image plain;
        return decompress(image, plain) && insertImage(plain, cell);
    }
    Data converted;
    const PixelFormat format =
        convertDataToFormat(image.getData(), image.getDataLen(), image.getRenderFormat(), getPixelFormat(), converted);
    return format == getPixelFormat() &&
           updateWithData(converted.isNull() ? image.getData() : converted.getBytes(), cell.column * _columnPixelWidth,
                          cell.row * _rowPixelHeight, image.getWidth(), image.getHeight());
}

bool TextureGrid::fill(SpriteFrame& frame, const Image& image, GridPoint cell) {
    if (!insertImage(image, cell)) return false;
    const Size size(image.getWidth(), image.getHeight());
    const Vec2 origin(cell.column * _columnPixelWidth, cell.row * _rowPixelHeight);
    return frame.initWithTexture(this, {origin, size}, false, {}, size);
}

SpriteFrame* TextureGrid::createSpriteFrameWithFileName(const std::string& file, GridPoint* cell) {
    if (_freeGridPoints.empty()) return nullptr;
    const RefPtr<Image> image = decodeImage(FileUtils::getInstance()->fullPathForFilename(file), {getPixelFormat()});
    if (!image) {
        logError("Image initialize failed. Filename: %s", file.c_str());
        return nullptr;
    }
    if (!canHoldImage(*image)) return nullptr;

    auto* frame = autoreleased(new SpriteFrame);
    const GridPoint taken = popFreeGridPoint();
    if (!fill(*frame, *image, taken)) {
        logError("TextureGrid spriteframe init with texture failed.");
        returnGridPoint(taken);
        return nullptr;
    }
    if (cell) *cell = taken;
    return frame;
}

SpriteFrame* TextureGrid::createSpriteFrameWithFileNameAsync(const std::string& file, GridPoint* cell) {
    if (_freeGridPoints.empty()) return nullptr;
    auto* frame = autoreleased(new SpriteFrame);
    const GridPoint taken = popFreeGridPoint();
    if (cell) *cell = taken;

    const std::string path = FileUtils::getInstance()->fullPathForFilename(file);
    const auto show = [grid = RefPtr<TextureGrid>(this), frame = RefPtr<SpriteFrame>(frame), taken,
                       path](const Image* image) {
        if (image && grid->fill(*frame, *image, taken)) return;
        logError("Iamge initialize failed when async load in a texture grid: %s", path.c_str());
    };
    loadInBackground([path, format = getPixelFormat()] { return decodeImage(path, {format}); }, show);
    return frame;
}

}  // namespace engine

#include "renderer/image/GifDecoder.h"

#include <algorithm>
#include <cstdlib>
#include <span>
#include <vector>

#include "files/FileUtils.h"
#include "renderer/image/GifPixelReader.h"

namespace engine {

static void readPalette(ByteReader& reader, int flags, std::array<uint32_t, 256>& palette) {
    palette.fill(0);
    const int size = 2 << (flags & 7);
    for (int i = 0; i < size; ++i) {
        const uint32_t red = reader.read<uint8_t>(), green = reader.read<uint8_t>(), blue = reader.read<uint8_t>();
        palette[i] = red | green << 8 | blue << 16 | 0xFF000000;
    }
}

static void skipBlocks(ByteReader& reader) {
    while (const auto size = reader.read<uint8_t>()) reader.skip(size);
}

bool GifDecoder::loadFile(const std::string& path) {
    return loadData(FileUtils::getInstance()->getDataFromFile(path).text());
}

bool GifDecoder::loadData(std::string_view file) {
    if (!file.starts_with("GIF87a") && !file.starts_with("GIF89a")) return false;

    // A few bytes make a frame as large as the screen, whose size is just another few. This bears long animations in
    // which little moves, but no small file that takes all memory.
    constexpr int64_t always = 1 << 25, never = 1 << 28;
    _mostPixels = std::min<int64_t>(always + file.size() * 4096, never);

    ByteReader reader(file);
    reader.skip(6);
    _screenWidth = reader.read<uint16_t>();
    _screenHeight = reader.read<uint16_t>();
    const auto flags = reader.read<uint8_t>();
    _backgroundIndex = reader.read<uint8_t>();
    reader.skip(1);
    _hasGlobalPalette = flags & 0x80;
    if (_hasGlobalPalette) {
        readPalette(reader, flags, _globalPalette);
        _backgroundColor = _globalPalette[_backgroundIndex];
    }
    return readContents(reader);
}

bool GifDecoder::readContents(ByteReader& reader) {
    while (reader.left() > 0) {
        switch (reader.read<uint8_t>()) {
            case 0x00:
                break;
            case 0x21:
                readExtension(reader);
                break;
            case 0x2C:
                if (!readImage(reader)) return false;
                break;
            case 0x3B:
                return true;
            default:
                return false;
        }
    }
    // Cut before its end.
    return false;
}

void GifDecoder::readExtension(ByteReader& reader) {
    switch (reader.read<uint8_t>()) {
        case 0xF9:
            return readControl(reader);
        case 0xFF:
            return readApplication(reader);
        default:
            return skipBlocks(reader);
    }
}

void GifDecoder::readControl(ByteReader& reader) {
    reader.skip(1);
    const auto flags = reader.read<uint8_t>();
    _control.disposal = std::max<int>(flags >> 2 & 7, Keep);
    _control.hasTransparency = flags & 1;
    _control.delay = reader.read<uint16_t>() * 10;
    _transparentIndex = reader.read<uint8_t>();
    reader.skip(1);
}

void GifDecoder::readApplication(ByteReader& reader) {
    const bool loops = reader.text(reader.read<uint8_t>()).starts_with("NETSCAPE2.0");
    while (const auto size = reader.read<uint8_t>()) {
        ByteReader block(reader.text(size));
        if (loops && block.read<uint8_t>() == 1) _loopCount = block.read<uint16_t>();
    }
}

bool GifDecoder::readImage(ByteReader& reader) {
    Rectangle area;
    area.x = reader.read<uint16_t>();
    area.y = reader.read<uint16_t>();
    area.width = reader.read<uint16_t>();
    area.height = reader.read<uint16_t>();
    const auto flags = reader.read<uint8_t>();
    const bool hasOwnPalette = flags & 0x80, interlaced = flags & 0x40;

    Palette palette = _globalPalette;
    if (hasOwnPalette) {
        readPalette(reader, flags, palette);
    } else if (!_hasGlobalPalette) {
        return false;
    } else if (_backgroundIndex == _transparentIndex) {
        _backgroundColor = 0;
    }
    if (_control.hasTransparency) palette[_transparentIndex] = 0;

    Data canvas = makeCanvas();
    if (canvas.isNull()) return false;
    if (_control.disposal == Restore) _canvasBefore = canvas;
    draw(reader, area, interlaced, palette, canvas);
    if (!reader.ok()) return false;

    const auto image = RefPtr<Image>::adopt(new Image);
    if (!image->initWithRawData(std::move(canvas), _screenWidth, _screenHeight, true)) return false;
    const auto frame = RefPtr<GifFrame>::adopt(new GifFrame(image, _control.delay));
    _frames.pushBack(frame);

    _lastDisposal = _control.disposal;
    _lastArea = area;
    _lastBackgroundColor = _backgroundColor;
    _control = {};
    return true;
}

/// What the next image is drawn on: the newest frame, what that was drawn on itself, or nothing.
Data GifDecoder::makeCanvas() {
    const int64_t count = static_cast<int64_t>(_screenWidth) * _screenHeight;
    if (count == 0 || count * (getFrameCount() + 1) > _mostPixels) return {};
    if (_lastDisposal == Restore) return std::move(_canvasBefore);

    Data canvas;
    if (_lastDisposal == Clear) {
        auto* pixels = static_cast<unsigned char*>(std::calloc(count, 4));
        if (pixels) canvas.fastSet(pixels, count * 4);
        return canvas;
    }
    canvas.copy(_frames.back()->getImage()->getData(), count * 4);
    if (_lastDisposal == FillWithBackground && !canvas.isNull()) fillLastArea(canvas);
    return canvas;
}

void GifDecoder::fillLastArea(Data& canvas) const {
    const uint32_t colour = _control.hasTransparency ? 0 : _lastBackgroundColor;
    auto* pixels = reinterpret_cast<uint32_t*>(canvas.getBytes());
    const int right = std::min(_lastArea.x + _lastArea.width, _screenWidth);
    const int bottom = std::min(_lastArea.y + _lastArea.height, _screenHeight);
    for (int y = _lastArea.y; y < bottom; ++y) {
        for (int x = _lastArea.x; x < right; ++x) pixels[static_cast<size_t>(y) * _screenWidth + x] = colour;
    }
}

void GifDecoder::draw(ByteReader& reader, const Rectangle& area, bool interlaced, const Palette& palette,
                      Data& canvas) const {
    struct Pass {
        int first;
        int step;
    };
    static constexpr Pass plain[] = {{0, 1}}, woven[] = {{0, 8}, {4, 8}, {2, 4}, {1, 2}};
    const std::span<const Pass> passes = interlaced ? std::span<const Pass>(woven) : plain;

    GifPixelReader pixels(reader);
    std::vector<uint8_t> indices(area.width);
    const int visibleWidth = std::clamp(_screenWidth - area.x, 0, area.width);
    const int visibleHeight = std::clamp(_screenHeight - area.y, 0, area.height);
    auto* screen = reinterpret_cast<uint32_t*>(canvas.getBytes());
    for (const Pass& pass : passes) {
        for (int y = pass.first; y < area.height; y += pass.step) {
            if (y >= visibleHeight && pixels.hasEnded()) break;
            pixels.read(indices.data(), indices.size());
            if (y >= visibleHeight) continue;
            uint32_t* row = screen + static_cast<size_t>(area.y + y) * _screenWidth + area.x;
            for (int x = 0; x < visibleWidth; ++x) {
                const uint32_t colour = palette[indices[x]];
                if (colour != 0) row[x] = colour;
            }
        }
    }
    pixels.finish();
}

}  // namespace engine

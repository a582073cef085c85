#include "renderer/image/Image.h"

#include <atomic>
#include <cstdlib>

#include "base/ZipUtils.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "files/replaceFile.h"
#include "renderer/GraphicsCard.h"
#include "renderer/image/codecs.h"
#include "renderer/image/pixels.h"

namespace engine {

static std::atomic<bool> pvrImagesHavePremultipliedAlpha{true};

void Image::setPVRImagesHavePremultipliedAlpha(bool premultiplied) {
    pvrImagesHavePremultipliedAlpha = premultiplied;
}

static Image::Format detectFormat(std::string_view file) {
    using namespace std::string_view_literals;
    if (file.size() >= 9 && file.starts_with("\x89PNG\r\n\x1A\n")) return Image::Format::PNG;
    if (file.size() >= 5 && file.starts_with("\xFF\xD8")) return Image::Format::JPG;
    if (file.size() >= 52 && (file.substr(44, 4) == "PVR!" || file.starts_with("PVR\3"))) return Image::Format::PVR;
    if (isPkm(file)) return Image::Format::ETC;
    if (file.starts_with("II\x2A\0"sv) || file.starts_with("MM\0\x2A"sv)) return Image::Format::TIFF;
    if (file.size() > 12 && file.starts_with("RIFF") && file.substr(8, 4) == "WEBP") return Image::Format::WEBP;
    if (file.starts_with("DDS")) return Image::Format::S3TC;
    if (file.size() > 4 && file.substr(1, 3) == "KTX") return Image::Format::ATITC;
    return Image::Format::UNKNOWN;
}

bool Image::initWithImageFile(const std::string& path, bool lowResolution, bool premultiplyAlpha) {
    return initWithImageFileThreadSafe(FileUtils::getInstance()->fullPathForFilename(path), lowResolution,
                                       premultiplyAlpha);
}

bool Image::initWithImageFileThreadSafe(const std::string& fullPath, bool lowResolution, bool premultiplyAlpha) {
    _filePath = fullPath;
    const Data file = FileUtils::getInstance()->getDataFromFile(fullPath, true);
    return initWithImageData(file.getBytes(), file.getSize(), lowResolution, premultiplyAlpha);
}

/// The content of a file in CCZ or gzip wrapping, or nothing when it has none.
static Data unwrap(const unsigned char* data, int64_t length) {
    unsigned char* unwrapped = nullptr;
    int64_t size = 0;
    if (ZipUtils::isCCZBuffer(data, length)) {
        size = ZipUtils::inflateCCZBuffer(data, length, &unwrapped);
    } else if (ZipUtils::isGZipBuffer(data, length)) {
        size = ZipUtils::inflateMemory(data, length, &unwrapped);
    }
    Data content;
    if (unwrapped) content.fastSet(unwrapped, size);
    return content;
}

bool Image::initWithImageData(const unsigned char* data, int64_t length, bool lowResolution, bool premultiplyAlpha) {
    if (!data || length < 1) return false;

    const Data unwrapped = unwrap(data, length);
    const std::string_view file =
        unwrapped.isNull() ? std::string_view(reinterpret_cast<const char*>(data), length) : unwrapped.text();
    _fileType = detectFormat(file);
    _bitmap = {};
    const bool decoded = decode(file, premultiplyAlpha);
    // No half picture stays behind.
    if (!decoded) _bitmap = {};
    if (_bitmap.format == PixelFormat::BGRA8888 && !GraphicsCard::getInstance()->supportsBGRA8888()) {
        swapRedAndBlue(getData(), getDataLen() / 4, 4);
        _bitmap.format = PixelFormat::RGBA8888;
    }
    if (lowResolution && !convertToLowResImage()) logError("ERROR:Convert to LowRes Failed!");
    return decoded;
}

bool Image::decode(std::string_view file, bool premultiplyAlpha) {
    switch (_fileType) {
        case Format::PNG: {
            constexpr size_t interlaceMethod = 28;
            if (file.size() > interlaceMethod && file[interlaceMethod] != 0) {
                logError("WARNING: should not use Interlace png!:%s", _filePath.c_str());
            }
            return readPng(file, premultiplyAlpha, _bitmap);
        }
        case Format::JPG:
            return readJpeg(file, _bitmap);
        case Format::TIFF:
            return readTiff(file, _bitmap);
        case Format::WEBP:
            return readWebp(file, _bitmap);
        case Format::PVR:
            return readPvr(file, pvrImagesHavePremultipliedAlpha, _bitmap);
        case Format::ETC:
            return readPkm(file, _bitmap);
        case Format::S3TC:
            return readDds(file, GraphicsCard::getInstance()->supportsS3TC(), _bitmap);
        case Format::ATITC:
            return readKtx(file, _bitmap);
        default:
            break;
    }
    // TGA files have no mark.
    if (!readTga(file, _bitmap)) return false;
    _fileType = Format::TGA;
    return true;
}

bool Image::convertToLowResImage() {
    if (_bitmap.pixels.isNull()) {
        logDebugError("Do not have data yet! can not convert to low Res.");
        return false;
    }
    const PixelFormat format = _bitmap.format;
    if (format != PixelFormat::RGBA8888 && format != PixelFormat::RGB888 && format != PixelFormat::RGB565 &&
        format != PixelFormat::RGBA4444) {
        logDebug(
            "Engine: Image: convertToLowResImage is only support for RGB888, RGBA8888, RGBA4444 or RGB565 "
            "uncompressed data for now");
        return false;
    }

    const int halfWidth = getWidth() / 2, halfHeight = getHeight() / 2;
    const int64_t size = static_cast<int64_t>(halfWidth) * halfHeight * getBitPerPixel() / 8;
    auto* halved = static_cast<unsigned char*>(std::malloc(size));
    if (!halved && size > 0) {
        logError("ERROR:Can not generate low res data with this size:%d, %d", halfWidth, halfHeight);
        return false;
    }
    halvePixels(getData(), getWidth(), getHeight(), format, halved);
    _bitmap.pixels.fastSet(halved, size);
    _bitmap.width = halfWidth;
    _bitmap.height = halfHeight;
    _bitmap.levelSizes = {static_cast<int32_t>(size)};
    return true;
}

static bool holdsPixels(int64_t length, int width, int height) {
    return width > 0 && height > 0 && static_cast<int64_t>(width) * height <= length / 4;
}

bool Image::initWithRawData(const unsigned char* data, int64_t length, int width, int height, int,
                            bool premultipliedAlpha) {
    if (!data || !holdsPixels(length, width, height)) return false;
    Data pixels;
    pixels.copy(data, static_cast<int64_t>(width) * height * 4);
    return initWithRawData(std::move(pixels), width, height, premultipliedAlpha);
}

bool Image::initWithRawData(Data pixels, int width, int height, bool premultipliedAlpha) {
    if (!holdsPixels(pixels.getSize(), width, height)) return false;
    _bitmap = {std::move(pixels), width, height, PixelFormat::RGBA8888, premultipliedAlpha, {}};
    return true;
}

void Image::convertTo(PixelFormat format) {
    if (getNumberOfMipmaps() > 1 || isCompressed()) return;
    Data converted;
    const PixelFormat produced = convertDataToFormat(getData(), getDataLen(), _bitmap.format, format, converted);
    if (converted.isNull()) return;
    _bitmap.format = produced;
    _bitmap.pixels = std::move(converted);
    if (!_bitmap.levelSizes.empty()) _bitmap.levelSizes = {static_cast<int32_t>(getDataLen())};
}

/// Files keep straight colours; drawing wants them multiplied by alpha.
static bool straightenColours(const Bitmap& bitmap, Bitmap& straight) {
    straight.width = bitmap.width;
    straight.height = bitmap.height;
    straight.format = bitmap.format;
    if (!straight.allocate(bitmap.pixelCount())) return false;
    straightenAlpha(bitmap.pixels.getBytes(), bitmap.pixelCount(), straight.pixels.getBytes());
    return true;
}

bool Image::saveToFile(const std::string& path, bool toRGB, uint8_t quality) const {
    const PixelFormat format = getRenderFormat();
    if (format != PixelFormat::RGBA8888 && format != PixelFormat::RGB888) return false;

    const std::string extension = FileUtils::getInstance()->getFileExtension(path);
    const bool keepsAlpha =
        format == PixelFormat::RGBA8888 && (extension == ".webp" || (extension == ".png" && !toRGB));
    const bool straighten = keepsAlpha && hasPremultipliedAlpha();
    Bitmap straight;
    if (straighten && !straightenColours(_bitmap, straight)) return false;
    const Bitmap& bitmap = straighten ? straight : _bitmap;

    std::string content;
    if (extension == ".png") content = writePng(bitmap, toRGB);
    if (extension == ".jpg" || extension == ".jpeg") content = writeJpeg(bitmap, quality);
    if (extension == ".webp") content = writeWebp(bitmap, quality);
    if (content.empty()) return false;

    const bool saved = replaceFile(FileUtils::getInstance()->getSuitableFOpen(path), content);
    if (!saved && extension == ".webp") logError("WebP:Error! Cannot open output file '%s'", path.c_str());
    return saved;
}

std::vector<MipmapInfo> Image::getMipmaps() const {
    std::vector<MipmapInfo> levels;
    const unsigned char* address = getData();
    for (const int32_t size : _bitmap.levelSizes) {
        levels.push_back({address, size});
        address += size;
    }
    return levels;
}

int Image::getBitPerPixel() const {
    const PixelFormatInfo* info = getPixelFormatInfo(_bitmap.format);
    return info ? info->bitsPerPixel : 0;
}

bool Image::hasAlpha() const {
    const PixelFormatInfo* info = getPixelFormatInfo(_bitmap.format);
    return info && info->alpha;
}

bool Image::isCompressed() const {
    const PixelFormatInfo* info = getPixelFormatInfo(_bitmap.format);
    return info && info->compressed;
}

}  // namespace engine

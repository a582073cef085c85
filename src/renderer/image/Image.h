#pragma once

#include <string>
#include <vector>

#include "base/RefProxy.h"
#include "renderer/image/Bitmap.h"
#include "renderer/image/MipmapInfo.h"

namespace engine {

/// A decoded picture in memory, read from any file the games use. It belongs to the thread that made it, so that
/// loader threads can decode and hand the finished picture over.
class Image : public RefProxy {
public:
    /// The kind of file, found from its first bytes and never from its name.
    enum class Format : int32_t { JPG, PNG, TIFF, WEBP, PVR, ETC, S3TC, ATITC, TGA, UNKNOWN = 10 };

    /// Looks the file up in the search paths. `lowResolution` halves the picture, `premultiplyAlpha` concerns PNG.
    bool initWithImageFile(const std::string& path, bool lowResolution = false, bool premultiplyAlpha = true);
    /// Reads exactly this file, without the search paths: the form for loader threads.
    bool initWithImageFileThreadSafe(const std::string& fullPath, bool lowResolution = false,
                                     bool premultiplyAlpha = true);
    bool initWithImageData(const unsigned char* data, int64_t length, bool lowResolution = false,
                           bool premultiplyAlpha = true);
    /// Copies RGBA8888 pixels.
    bool initWithRawData(const unsigned char* data, int64_t length, int width, int height, int bitsPerComponent,
                         bool premultipliedAlpha);
    /// Takes over RGBA8888 pixels.
    bool initWithRawData(Data pixels, int width, int height, bool premultipliedAlpha);

    /// Brings the pixels into another format, as a texture would, but on the thread that decodes. Pictures that are
    /// compressed or have levels stay as they are, and so does one that has no way there.
    void convertTo(PixelFormat format);

    /// Writes ".png", ".jpg", ".jpeg" or ".webp". `toRGB` drops the alpha of a PNG; the quality is for the other two.
    bool saveToFile(const std::string& path, bool toRGB, uint8_t quality) const;

    unsigned char* getData() const { return _bitmap.pixels.getBytes(); }
    int64_t getDataLen() const { return _bitmap.pixels.getSize(); }
    int getWidth() const { return _bitmap.width; }
    int getHeight() const { return _bitmap.height; }
    Format getFileType() const { return _fileType; }
    PixelFormat getRenderFormat() const { return _bitmap.format; }
    bool hasPremultipliedAlpha() const { return _bitmap.premultipliedAlpha; }
    const std::string& getFilePath() const { return _filePath; }

    /// The levels inside `getData()`; none for a picture from a file that knows no levels.
    std::vector<MipmapInfo> getMipmaps() const;
    int getNumberOfMipmaps() const { return static_cast<int>(_bitmap.levelSizes.size()); }

    int getBitPerPixel() const;
    bool hasAlpha() const;
    bool isCompressed() const;

    /// Whether PVR files of version 2, which don't say so themselves, hold premultiplied colours.
    static void setPVRImagesHavePremultipliedAlpha(bool premultiplied);

private:
    bool decode(std::string_view file, bool premultiplyAlpha);
    bool convertToLowResImage();

    Bitmap _bitmap;
    Format _fileType = Format::UNKNOWN;
    std::string _filePath;
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>

#include "base/Data.h"
#include "base/Ref.h"
#include "base/RefPtr.h"
#include "math/Color.h"
#include "math/Size.h"
#include "renderer/image/MipmapInfo.h"
#include "renderer/image/PixelFormat.h"

namespace engine {

class GLProgram;
class Image;
class Rect;
class Vec2;
struct FontDefinition;

/// A picture in GL memory, and what the engine must know to draw with it. It may be empty at first and filled later, or
/// filled anew at any time, which gives it another GL name and perhaps another size: ask for both when you draw.
/// Main thread only.
class Texture2D : public Ref {
public:
    /// Whose texture it is, for the memory report.
    enum class TextureType : int {
        UNKNOWN,
        SPRITE,
        LABEL_TTF,
        LABEL_BM_FONT,
        ADVANCE_SPRITE,
        PARTICLE_SYSTEM,
        RENDER_TEXTURE,
        FRAME_BUFFER,
        SPRITE_3D,
        T_COLOR,
        PARTICLE_SYSTEM_3D,
        EFFECT,
        LABEL_FREE_TYPE,
        GIF,
        SCREEN_SHOT,
        CUSTOM_1,
        CUSTOM_2,
    };
    /// Why it could not be filled.
    enum Error : int {
        NO_LEVELS = -1,
        UNKNOWN_FORMAT = -2,
        UNSUPPORTED_FORMAT = -3,
        NO_IMAGE = -4,
        SHORT_DATA = -5,
    };
    /// GL enums.
    struct TexParams {
        unsigned minFilter;
        unsigned magFilter;
        unsigned wrapS;
        unsigned wrapT;
    };

    Texture2D();
    ~Texture2D() override;
    std::string getDescription() const;

    // --- Filling it. What can't be used is refused, and the old picture stays. Should GL fail, there is none ---
    /// In the default format. An image's own format is kept when it is compressed or has levels.
    bool initWithImage(const Image* image) { return initWithImage(image, getDefaultAlphaPixelFormat()); }
    bool initWithImage(const Image* image, PixelFormat format);
    /// Rows follow each other without gaps, the top one first. Without data it gets memory only.
    bool initWithData(const void* data, int64_t dataLength, PixelFormat format, int pixelsWide, int pixelsHigh,
                      const Size& contentSize);
    /// The largest level first; each has half the sides of the one before.
    bool initWithMipmaps(std::span<const MipmapInfo> levels, PixelFormat format, int pixelsWide, int pixelsHigh);
    /// Depth alone, for shadow maps and render targets.
    bool initWithDepthTexture(int width, int height);
    /// A text in the machine's fonts. `async` draws it on a worker: there is no picture until a later frame.
    bool initWithString(const char* text, const FontDefinition& definition, bool async = false);
    /// Replaces a part of it by pixels in its own format.
    bool updateWithData(const void* data, int x, int y, int width, int height);
    /// What is known of a picture that arrives later.
    void setFormatAndSize(PixelFormat format, int pixelsWide, int pixelsHigh);

    // --- What it holds ---
    /// The GL name; 0 while there is no picture.
    unsigned getName() const { return _name; }
    PixelFormat getPixelFormat() const { return _pixelFormat; }
    int getPixelsWide() const { return _pixelsWide; }
    int getPixelsHigh() const { return _pixelsHigh; }
    /// In points.
    Size getContentSize() const;
    const Size& getContentSizeInPixels() const { return _contentSize; }
    /// The texture coordinates where the content ends: below 1 when the picture was padded to powers of two.
    float getMaxS() const { return _maxS; }
    void setMaxS(float maxS) { _maxS = maxS; }
    float getMaxT() const { return _maxT; }
    void setMaxT(float maxT) { _maxT = maxT; }
    /// Are the colours multiplied by alpha already?
    bool hasPremultipliedAlpha() const { return _premultipliedAlpha; }
    void setPremultipliedAlpha(bool premultiplied) { _premultipliedAlpha = premultiplied; }
    bool hasMipmaps() const { return _mipmaps; }
    /// ETC pictures keep their alpha as a second picture below the colours; who draws them picks another program.
    bool isFromETC() const { return _fromETC; }
    void setFromETC(bool fromETC) { _fromETC = fromETC; }
    /// Are plain RGB and RGBA pictures padded to sides that are powers of two? Counts for the next filling.
    bool isPowerOfTwo() const { return _powerOfTwo; }
    void setPowerOfTwo(bool powerOfTwo) { _powerOfTwo = powerOfTwo; }
    TextureType getTextureType() const { return _textureType; }
    void setTextureType(TextureType type) { _textureType = type; }
    /// The file the picture came from; empty when it came from elsewhere.
    const std::string& getFilePath() const { return _filePath; }
    /// Why the last attempt that failed did so (Error); 0 when none did.
    int getErrorCode() const { return _errorCode; }
    /// It is empty, and the picture that it waited for will not come.
    bool hasFailed() const { return _name == 0 && _errorCode != 0; }
    void markFailed() { fail(NO_IMAGE); }

    // --- How it is sampled. Each filling starts over with the Director's anti-alias setting and without repetition ---
    void setTexParameters(const TexParams& parameters);
    TexParams getTexParameters() const;
    /// Smooth, or the nearest texel.
    void setAntiAliasTexParameters() { setAntiAlias(true); }
    void setAliasTexParameters() { setAntiAlias(false); }
    bool isAntiAlias() const { return _antiAlias; }
    void generateMipmap();
    /// Samples give the result of a depth comparison, for shadow maps.
    void setTexCompareFunc();

    // --- Reading back ---
    /// The pixels in the texture's own format, in the order they were sent; empty when that fails.
    Data readPixelData() const;
    /// (0, 0) is the top left pixel. Opaque black outside. A copy of the pixels is kept for the next call.
    Color4B getPixel(unsigned x, unsigned y);
    void releasePixelData() { _pixelData.clear(); }

    // --- Drawing it directly ---
    /// "ShaderPositionTexture" unless another was set.
    GLProgram* getGLProgram() const;
    void setGLProgram(GLProgram* program);
    void drawAtPoint(const Vec2& point);
    void drawInRect(const Rect& rect);

    // --- The GL name ---
    void releaseGLTexture();
    /// For a name that died with its GL context.
    void forgetGLTexture();

    static int getBitsPerPixelForFormat(PixelFormat format);
    int getBitsPerPixelForFormat() const { return getBitsPerPixelForFormat(_pixelFormat); }
    /// Null for a format without a name.
    static const char* getStringForFormat(PixelFormat format);

    // --- Settings for all textures ---
    /// What images become when nobody says more; AUTO keeps their own format.
    static PixelFormat getDefaultAlphaPixelFormat() { return defaultAlphaPixelFormat; }
    static void setDefaultAlphaPixelFormat(PixelFormat format) { defaultAlphaPixelFormat = format; }
    /// Back to AUTO from the formats without alpha, before a load in the background.
    static void resetOpaqueDefaultPixelFormat();
    /// Do texts take 16 bits a pixel?
    static bool isLabelCompressToRGBA4444() { return labelCompressToRGBA4444; }
    static void setLabelCompressToRGBA4444(bool compress) { labelCompressToRGBA4444 = compress; }
    /// Fonts that stand in for others, by name.
    static std::map<std::string, std::string>& getFontNameMap();

private:
    bool fail(Error error);
    bool initWithPixels(const Image& image, PixelFormat format);
    /// An empty GL texture in place of the old one, bound.
    void startPicture(const TexParams& parameters);
    bool finishPicture(bool uploaded, PixelFormat format, int width, int height, bool mipmaps);
    void setAntiAlias(bool antiAlias);
    Data readPixels(unsigned format, unsigned type, int bytesPerPixel) const;

    static PixelFormat defaultAlphaPixelFormat;
    static bool labelCompressToRGBA4444;

    unsigned _name = 0;
    PixelFormat _pixelFormat = PixelFormat::AUTO;
    int _pixelsWide = 0;
    int _pixelsHigh = 0;
    Size _contentSize;
    float _maxS = 0;
    float _maxT = 0;
    bool _premultipliedAlpha = false;
    bool _mipmaps = false;
    bool _antiAlias = true;
    bool _powerOfTwo = false;
    bool _fromETC = false;
    TextureType _textureType = TextureType::UNKNOWN;
    int _errorCode = 0;
    std::string _filePath;
    RefPtr<GLProgram> _shaderProgram;
    Data _pixelData;  // RGBA8888
};

/// Is there a picture in it yet?
inline bool isReady(const Texture2D* texture) {
    return texture && texture->getName() != 0;
}

}  // namespace engine

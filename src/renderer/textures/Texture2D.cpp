#include "renderer/textures/Texture2D.h"

#include <algorithm>
#include <cstring>

#include "base/StringUtils.h"
#include "base/log.h"
#include "base/mainThread.h"
#include "base/utils.h"
#include "math/Rect.h"
#include "renderer/GLStateCache.h"
#include "renderer/GraphicsCard.h"
#include "renderer/SceneView.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/image/Image.h"
#include "renderer/image/pixels.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/uploadLevel.h"

namespace engine {

PixelFormat Texture2D::defaultAlphaPixelFormat = PixelFormat::AUTO;
bool Texture2D::labelCompressToRGBA4444 = true;

Texture2D::Texture2D() = default;

Texture2D::~Texture2D() {
    releaseGLTexture();
}

std::string Texture2D::getDescription() const {
    return StringUtils::format("<Texture2D | Name = %u | Dimensions = %ld x %ld | Coordinates = (%.2f, %.2f)>", _name,
                               long{_pixelsWide}, long{_pixelsHigh}, _maxS, _maxT);
}

// --- Filling it ---

static Texture2D::TexParams filters(bool smooth, bool mipmaps) {
    const unsigned filter = smooth ? GL_LINEAR : GL_NEAREST;
    const unsigned betweenLevels = smooth ? GL_LINEAR_MIPMAP_NEAREST : GL_NEAREST_MIPMAP_NEAREST;
    return {mipmaps ? betweenLevels : filter, filter, GL_CLAMP_TO_EDGE, GL_CLAMP_TO_EDGE};
}

static void applyFilters(const Texture2D::TexParams& parameters) {
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, parameters.minFilter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, parameters.magFilter);
}

static void applyWrap(const Texture2D::TexParams& parameters) {
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, parameters.wrapS);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, parameters.wrapT);
}

/// The largest power of two, up to 8, at which every row starts when rows follow each other without gaps.
static int rowAlignment(int width, int bitsPerPixel) {
    const int64_t rowSize = int64_t{width} * bitsPerPixel / 8 | 8;
    return static_cast<int>(rowSize & -rowSize);
}

static bool isCompressionSupported() {
    const GraphicsCard* card = GraphicsCard::getInstance();
    return card->supportsPVRTC() || card->supportsETC() || card->supportsS3TC() || card->supportsATITC();
}

static int halfSide(int side) {
    return std::max(side >> 1, 1);
}

/// GL would read on behind the end. Of compressed data it knows the length.
static bool isTooShort(std::span<const MipmapInfo> levels, const PixelFormatInfo& info, int width, int height) {
    if (info.compressed) return false;
    for (const MipmapInfo& level : levels) {
        if (level.address && level.length < int64_t{width} * height * info.bitsPerPixel / 8) return true;
        width = halfSide(width);
        height = halfSide(height);
    }
    return false;
}

/// Logged. GL can't be left to refuse it: there are drivers that crash over such a size.
static bool isTooLarge(int width, int height) {
    const int largest = GraphicsCard::getInstance()->getMaxTextureSize();
    if (width <= largest && height <= largest) return false;
    logError("Engine: WARNING: Image (%u x %u) is bigger than the supported %u x %u", width, height, largest, largest);
    return true;
}

bool Texture2D::fail(Error error) {
    _errorCode = error;
    return false;
}

bool Texture2D::initWithMipmaps(std::span<const MipmapInfo> levels, PixelFormat format, int pixelsWide,
                                int pixelsHigh) {
    const PixelFormatInfo* info = getPixelFormatInfo(format);
    if (levels.empty()) return fail(NO_LEVELS);
    if (!info) return fail(UNKNOWN_FORMAT);
    if (info->compressed && !isCompressionSupported()) return fail(UNSUPPORTED_FORMAT);
    if (pixelsWide < 0 || pixelsHigh < 0 || isTooShort(levels, *info, pixelsWide, pixelsHigh)) return fail(SHORT_DATA);
    if (isTooLarge(pixelsWide, pixelsHigh)) return fail(NO_IMAGE);

    const bool mipmaps = levels.size() > 1;
    _antiAlias = sceneView.textureAntiAlias();
    startPicture(filters(_antiAlias, mipmaps));
    // Without the last level's number GL waits for levels down to 1 × 1, and draws black.
    if (mipmaps) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, static_cast<int>(levels.size()) - 1);
    glPixelStorei(GL_UNPACK_ALIGNMENT, mipmaps || info->compressed ? 1 : rowAlignment(pixelsWide, info->bitsPerPixel));
    int width = pixelsWide, height = pixelsHigh, index = 0;
    bool uploaded = true;
    for (const MipmapInfo& level : levels) {
        uploaded &= uploadLevel(GL_TEXTURE_2D, level, index++, *info, width, height);
        width = halfSide(width);
        height = halfSide(height);
    }
    return finishPicture(uploaded, format, pixelsWide, pixelsHigh, mipmaps);
}

void Texture2D::startPicture(const TexParams& parameters) {
    requireMainThread();
    checkGLError();
    glGetError();  // What others have left behind must not look like a failed upload.
    releaseGLTexture();
    releasePixelData();
    glGenTextures(1, &_name);
    GLStateCache::bindTexture2D(_name);
    applyFilters(parameters);
    applyWrap(parameters);
}

bool Texture2D::finishPicture(bool uploaded, PixelFormat format, int width, int height, bool mipmaps) {
    if (!uploaded) {
        releaseGLTexture();
        return false;
    }
    _maxS = _maxT = 1;
    _premultipliedAlpha = false;
    _mipmaps = mipmaps;
    setFormatAndSize(format, width, height);
    return true;
}

void Texture2D::setFormatAndSize(PixelFormat format, int pixelsWide, int pixelsHigh) {
    _pixelFormat = format;
    _pixelsWide = pixelsWide;
    _pixelsHigh = pixelsHigh;
    _contentSize = Size(pixelsWide, pixelsHigh);
}

bool Texture2D::initWithData(const void* data, int64_t dataLength, PixelFormat format, int pixelsWide, int pixelsHigh,
                             const Size& contentSize) {
    const MipmapInfo level{static_cast<const unsigned char*>(data),
                           static_cast<int32_t>(std::min<int64_t>(dataLength, INT32_MAX))};
    if (!initWithMipmaps({&level, 1}, format, pixelsWide, pixelsHigh)) return false;
    if (!_powerOfTwo) return true;
    _contentSize = contentSize;
    _maxS = contentSize.width / static_cast<float>(pixelsWide);
    _maxT = contentSize.height / static_cast<float>(pixelsHigh);
    return true;
}

/// The picture in the first corner of a larger, transparent one.
static Data pad(const unsigned char* pixels, int rowSize, int rows, int paddedRowSize, int paddedRows) {
    Data padded = Data::allocate(int64_t{paddedRowSize} * paddedRows);
    if (padded.isNull()) return padded;
    unsigned char* to = padded.getBytes();
    std::memset(to, 0, padded.getSize());
    for (int row = 0; row < rows; ++row) {
        std::memcpy(to + int64_t{row} * paddedRowSize, pixels + int64_t{row} * rowSize, rowSize);
    }
    return padded;
}

bool Texture2D::initWithPixels(const Image& image, PixelFormat format) {
    Data converted;
    format = convertDataToFormat(image.getData(), image.getDataLen(), image.getRenderFormat(), format, converted);
    const unsigned char* pixels = converted.isNull() ? image.getData() : converted.getBytes();
    const int width = image.getWidth(), height = image.getHeight();
    const Size size(width, height);
    const int pixelSize = getBitsPerPixelForFormat(format) / 8;

    const int paddedWidth = ccNextPOT(width), paddedHeight = ccNextPOT(height);
    const bool isPaddable = format == PixelFormat::RGB888 || format == PixelFormat::RGBA8888;
    if (!_powerOfTwo || !isPaddable || (paddedWidth == width && paddedHeight == height)) {
        return initWithData(pixels, int64_t{width} * height * pixelSize, format, width, height, size);
    }
    const Data padded = pad(pixels, width * pixelSize, height, paddedWidth * pixelSize, paddedHeight);
    return !padded.isNull() &&
           initWithData(padded.getBytes(), padded.getSize(), format, paddedWidth, paddedHeight, size);
}

bool Texture2D::initWithImage(const Image* image, PixelFormat format) {
    if (!image || !image->getData()) return fail(NO_IMAGE);
    const int width = image->getWidth(), height = image->getHeight();
    if (isTooLarge(width, height)) return fail(NO_IMAGE);
    if (image->isCompressed() || image->getNumberOfMipmaps() > 1) {
        if (!initWithMipmaps(image->getMipmaps(), image->getRenderFormat(), width, height)) return false;
    } else if (!initWithPixels(*image, format)) {
        return false;
    }
    _premultipliedAlpha = image->hasPremultipliedAlpha();
    _filePath = image->getFilePath();
    return true;
}

bool Texture2D::initWithDepthTexture(int width, int height) {
    if (!GraphicsCard::getInstance()->supportsOESDepthTexture()) {
        logDebug("Engine: WARNING: device not support depth texture!");
        return false;
    }
    startPicture(filters(true, false));
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT, width, height, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, nullptr);
    const unsigned error = glGetError();
    if (error != GL_NO_ERROR) {
        GetGLErrorAndFormatPrint("Engine: Texture2D: Error depth texture glError: 0x%04X w:%d,h:%d", error, width,
                                 height);
    }
    return finishPicture(error == GL_NO_ERROR, PixelFormat::DEPTH, width, height, false);
}

bool Texture2D::updateWithData(const void* data, int x, int y, int width, int height) {
    const PixelFormatInfo* info = getPixelFormatInfo(_pixelFormat);
    if (!_name || !info || info->compressed) return false;
    GLStateCache::bindTexture2D(_name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, rowAlignment(width, info->bitsPerPixel));
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, info->format, info->type, data);
    releasePixelData();
    return true;
}

Size Texture2D::getContentSize() const {
    return _contentSize / sceneView.contentScaleFactor();
}

// --- How it is sampled ---

/// The same filter for a texture that has one level alone: GL would draw nothing with the others.
static unsigned plainFilter(unsigned minFilter) {
    switch (minFilter) {
        case GL_NEAREST_MIPMAP_NEAREST:
        case GL_NEAREST_MIPMAP_LINEAR:
            return GL_NEAREST;
        case GL_LINEAR_MIPMAP_NEAREST:
        case GL_LINEAR_MIPMAP_LINEAR:
            return GL_LINEAR;
        default:
            return minFilter;
    }
}

void Texture2D::setTexParameters(const TexParams& parameters) {
    if (!_name) return;
    GLStateCache::bindTexture2D(_name);
    TexParams applied = parameters;
    if (_mipmaps && applied.minFilter == GL_LINEAR) applied.minFilter = GL_LINEAR_MIPMAP_NEAREST;
    if (_mipmaps && applied.minFilter == GL_NEAREST) applied.minFilter = GL_NEAREST_MIPMAP_NEAREST;
    if (!_mipmaps && applied.minFilter != plainFilter(applied.minFilter)) {
        logError("SetTexParams: %s has no mipmaps for this filter and takes a plain one: call GenerateMipmap before",
                 _filePath.empty() ? "a texture" : _filePath.c_str());
        applied.minFilter = plainFilter(applied.minFilter);
    }
    applyFilters(applied);
    applyWrap(applied);
}

Texture2D::TexParams Texture2D::getTexParameters() const {
    if (!_name) return {};
    GLStateCache::bindTexture2D(_name);
    const auto get = [](unsigned parameter) {
        int value = 0;
        glGetTexParameteriv(GL_TEXTURE_2D, parameter, &value);
        return static_cast<unsigned>(value);
    };
    return {get(GL_TEXTURE_MIN_FILTER), get(GL_TEXTURE_MAG_FILTER), get(GL_TEXTURE_WRAP_S), get(GL_TEXTURE_WRAP_T)};
}

void Texture2D::setAntiAlias(bool antiAlias) {
    if (antiAlias == _antiAlias) return;
    _antiAlias = antiAlias;
    if (!_name) return;
    GLStateCache::bindTexture2D(_name);
    applyFilters(filters(_antiAlias, _mipmaps));
}

void Texture2D::generateMipmap() {
    if (!_name) return;
    GLStateCache::bindTexture2D(_name);
    constexpr int allLevels = 1000;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, allLevels);
    glHint(GL_GENERATE_MIPMAP_HINT, GL_FASTEST);
    glGenerateMipmap(GL_TEXTURE_2D);
    _mipmaps = true;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filters(_antiAlias, _mipmaps).minFilter);
    checkGLError();
}

void Texture2D::setTexCompareFunc() {
    if (!_name) return;
    GLStateCache::bindTexture2D(_name);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_R_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
}

// --- Reading back ---

Data Texture2D::readPixels(unsigned format, unsigned type, int bytesPerPixel) const {
    requireMainThread();
    Data pixels;
    if (_name) pixels = Data::allocate(int64_t{_pixelsWide} * _pixelsHigh * bytesPerPixel);
    if (pixels.isNull()) {
        logError("ERROR:dumpPixelData failed!");
        return pixels;
    }
    GLStateCache::bindTexture2D(_name);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glGetError();
    glGetTexImage(GL_TEXTURE_2D, 0, format, type, pixels.getBytes());
    if (const unsigned error = glGetError()) {
        logError("ERROR:glReadPixels error:%d", error);
        logError("ERROR:dumpPixelData failed!");
        pixels.clear();
    }
    return pixels;
}

Data Texture2D::readPixelData() const {
    const PixelFormatInfo* info = getPixelFormatInfo(_pixelFormat);
    if (info && !info->compressed) return readPixels(info->format, info->type, info->bitsPerPixel / 8);
    logError("ERROR:dumpPixelData failed!");
    return {};
}

/// Through a frame buffer of its own, since a texture can only be read whole. False for one that GL can't draw into.
static bool readDrawnPixel(unsigned texture, unsigned x, unsigned row, Color4B& pixel) {
    GLint before = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    GLuint buffer = 0;
    glGenFramebuffers(1, &buffer);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, buffer);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    const bool complete = glCheckFramebufferStatus(GL_READ_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    if (complete) glReadPixels(static_cast<int>(x), static_cast<int>(row), 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, before);
    glDeleteFramebuffers(1, &buffer);
    return complete;
}

static Color4B missingPixel() {
    logError("ERROR:getPixel failed!");
    return Color4B::BLACK;
}

Color4B Texture2D::getPixel(unsigned x, unsigned y) {
    // GL draws from the bottom up, and may have drawn again since the last call.
    const bool drawnByGL = _textureType == TextureType::RENDER_TEXTURE || _textureType == TextureType::FRAME_BUFFER;
    const auto width = static_cast<unsigned>(_contentSize.width), height = static_cast<unsigned>(_contentSize.height);
    if (x >= width || y >= height) return missingPixel();
    const unsigned row = drawnByGL ? height - 1 - y : y;
    Color4B pixel;
    if (!drawnByGL || !readDrawnPixel(_name, x, row, pixel)) {
        if (_pixelData.isNull() || drawnByGL) _pixelData = readPixels(GL_RGBA, GL_UNSIGNED_BYTE, 4);
        if (_pixelData.isNull()) return missingPixel();
        const unsigned char* bytes = _pixelData.getBytes() + (size_t{row} * _pixelsWide + x) * 4;
        pixel = Color4B(bytes[0], bytes[1], bytes[2], bytes[3]);
    }
    // GL gives the brightness of a grey texture as red alone.
    if (_pixelFormat == PixelFormat::I8 || _pixelFormat == PixelFormat::AI88) pixel.g = pixel.b = pixel.r;
    return pixel;
}

// --- Drawing it directly ---

GLProgram* Texture2D::getGLProgram() const {
    if (_shaderProgram) return _shaderProgram;
    return GLProgramCache::getInstance()->getGLProgram(ProgramKey::POSITION_TEXTURE);
}

void Texture2D::setGLProgram(GLProgram* program) {
    _shaderProgram = program;
}

void Texture2D::drawAtPoint(const Vec2& point) {
    drawInRect({point, Size(static_cast<float>(_pixelsWide) * _maxS, static_cast<float>(_pixelsHigh) * _maxT)});
}

void Texture2D::drawInRect(const Rect& rect) {
    const float positions[] = {rect.getMinX(), rect.getMinY(), rect.getMaxX(), rect.getMinY(),
                               rect.getMinX(), rect.getMaxY(), rect.getMaxX(), rect.getMaxY()};
    const float texCoords[] = {0, _maxT, _maxS, _maxT, 0, 0, _maxS, 0};
    GLProgram* program = getGLProgram();
    program->use();
    program->setUniformsForBuiltins();
    GLStateCache::bindTexture2D(_name);
    GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION | GLProgram::MASK_TEX_COORD);
    glVertexAttribPointer(GLProgram::SLOT_POSITION, 2, GL_FLOAT, GL_FALSE, 0, positions);
    glVertexAttribPointer(GLProgram::SLOT_TEX_COORD, 2, GL_FLOAT, GL_FALSE, 0, texCoords);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
}

// --- The GL name ---

void Texture2D::releaseGLTexture() {
    if (_name) GLStateCache::deleteTexture(_name);
    _name = 0;
}

void Texture2D::forgetGLTexture() {
    if (_name) GLStateCache::forgetTexture(_name);
    _name = 0;
}

// --- Formats and settings ---

int Texture2D::getBitsPerPixelForFormat(PixelFormat format) {
    const PixelFormatInfo* info = getPixelFormatInfo(format);
    return info ? info->bitsPerPixel : 0;
}

const char* Texture2D::getStringForFormat(PixelFormat format) {
    static constexpr const char* names[] = {"RGBA8888", "RGB888", "RGB565", "A8",    "I8",    "AI88",
                                            "RGBA4444", "RGB5A1", "PVRTC4", nullptr, "PVRTC2"};
    const int index = static_cast<int>(format) - static_cast<int>(PixelFormat::RGBA8888);
    return index >= 0 && index < static_cast<int>(std::size(names)) ? names[index] : nullptr;
}

void Texture2D::resetOpaqueDefaultPixelFormat() {
    const PixelFormat format = defaultAlphaPixelFormat;
    if (format == PixelFormat::RGB888 || format == PixelFormat::RGB565) defaultAlphaPixelFormat = PixelFormat::AUTO;
}

std::map<std::string, std::string>& Texture2D::getFontNameMap() {
    static std::map<std::string, std::string> names;
    return names;
}

}  // namespace engine

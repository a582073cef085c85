#include "sprites/SpriteFrame.h"

#include "base/autoreleased.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Director.h"

namespace engine {

static float scale() {
    return Director::getInstance()->getContentScaleFactor();
}
static Rect scaled(const Rect& rect, float by) {
    return {rect.origin.x * by, rect.origin.y * by, rect.size.width * by, rect.size.height * by};
}

SpriteFrame* SpriteFrame::create(const std::string& file, const Rect& rect) {
    const Rect pixels = scaled(rect, scale());
    return create(file, pixels, false, {}, pixels.size);
}

SpriteFrame* SpriteFrame::create(const std::string& file, const Rect& rectInPixels, bool rotated, const Vec2& offset,
                                 const Size& originalSize) {
    return autoreleased(new SpriteFrame, &SpriteFrame::initWithTextureFilename, file, rectInPixels, rotated, offset,
                        originalSize);
}

SpriteFrame* SpriteFrame::createWithTexture(Texture2D* texture, const Rect& rect) {
    const Rect pixels = scaled(rect, scale());
    return createWithTexture(texture, pixels, false, {}, pixels.size);
}

SpriteFrame* SpriteFrame::createWithTexture(Texture2D* texture, const Rect& rectInPixels, bool rotated,
                                            const Vec2& offset, const Size& originalSize) {
    auto* frame = autoreleased(new SpriteFrame);
    frame->initWithTexture(texture, rectInPixels, rotated, offset, originalSize);
    return frame;
}

SpriteFrame* SpriteFrame::clone() const {
    SpriteFrame* copy = createWithTexture(_texture, _rectInPixels, _rotated, _offsetInPixels, _originalSizeInPixels);
    copy->_textureFilename = _textureFilename;
    return copy;
}

bool SpriteFrame::initWithTexture(Texture2D* texture, const Rect& rect) {
    const Rect pixels = scaled(rect, scale());
    return initWithTexture(texture, pixels, false, {}, pixels.size);
}

bool SpriteFrame::initWithTexture(Texture2D* texture, const Rect& rectInPixels, bool rotated, const Vec2& offset,
                                  const Size& originalSize) {
    _texture = texture;
    _rectInPixels = rectInPixels;
    _offsetInPixels = offset;
    _originalSizeInPixels = originalSize;
    _rotated = rotated;
    _hasAnchorPoint = false;
    return true;
}

bool SpriteFrame::initWithTextureFilename(const std::string& file, const Rect& rectInPixels, bool rotated,
                                          const Vec2& offset, const Size& originalSize) {
    _textureFilename = file;
    Texture2D* texture = file.empty() ? nullptr : TextureCache::getInstance()->addImage(file);
    return initWithTexture(texture, rectInPixels, rotated, offset, originalSize);
}

// --- Points and pixels ---

Rect SpriteFrame::getRect() const {
    return scaled(_rectInPixels, 1 / scale());
}
void SpriteFrame::setRect(const Rect& rect) {
    _rectInPixels = scaled(rect, scale());
}
Vec2 SpriteFrame::getOffset() const {
    return _offsetInPixels * (1 / scale());
}
void SpriteFrame::setOffset(const Vec2& offset) {
    _offsetInPixels = offset * scale();
}
Size SpriteFrame::getOriginalSize() const {
    return {_originalSizeInPixels.width / scale(), _originalSizeInPixels.height / scale()};
}

Rect SpriteFrame::getTrimmedRectInOriginal() const {
    const Size whole = getOriginalSize(), left = getRect().size;
    const Vec2 offset = getOffset();
    return {(whole.width - left.width) * 0.5f + offset.x, (whole.height - left.height) * 0.5f - offset.y, left.width,
            left.height};
}

}  // namespace engine

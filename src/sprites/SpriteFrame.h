#pragma once

#include <string>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "math/Rect.h"
#include "renderer/textures/Texture2D.h"
#include "sprites/PolygonInfo.h"

namespace engine {

/// One picture inside a texture: where it lies there, perhaps turned by 90 degrees, and what was trimmed from it.
/// Without a texture it keeps the place of a picture whose sheet is still loading.
///
/// Points are pixels divided by the Director's content scale factor.
class SpriteFrame : public Ref {
public:
    static SpriteFrame* create(const std::string& file, const Rect& rect);
    static SpriteFrame* create(const std::string& file, const Rect& rectInPixels, bool rotated, const Vec2& offset,
                               const Size& originalSize);
    static SpriteFrame* createWithTexture(Texture2D* texture, const Rect& rect);
    /// All in pixels.
    static SpriteFrame* createWithTexture(Texture2D* texture, const Rect& rectInPixels, bool rotated,
                                          const Vec2& offset, const Size& originalSize);
    SpriteFrame* clone() const;

    // May be called again, to fill a frame that sprites hold already.
    bool initWithTexture(Texture2D* texture, const Rect& rect);
    bool initWithTexture(Texture2D* texture, const Rect& rectInPixels, bool rotated, const Vec2& offset,
                         const Size& originalSize);
    bool initWithTextureFilename(const std::string& file, const Rect& rectInPixels, bool rotated, const Vec2& offset,
                                 const Size& originalSize);

    Texture2D* getTexture() const { return _texture; }
    void setTexture(Texture2D* texture) { _texture = texture; }
    const std::string& getTextureFilename() const { return _textureFilename; }

    const Rect& getRectInPixels() const { return _rectInPixels; }
    void setRectInPixels(const Rect& rect) { _rectInPixels = rect; }
    Rect getRect() const;
    void setRect(const Rect& rect);
    bool isRotated() const { return _rotated; }
    void setRotated(bool rotated) { _rotated = rotated; }

    /// From the centre of the whole picture to that of what was left of it.
    const Vec2& getOffsetInPixels() const { return _offsetInPixels; }
    void setOffsetInPixels(const Vec2& offset) { _offsetInPixels = offset; }
    Vec2 getOffset() const;
    void setOffset(const Vec2& offset);
    const Size& getOriginalSizeInPixels() const { return _originalSizeInPixels; }
    void setOriginalSizeInPixels(const Size& size) { _originalSizeInPixels = size; }
    Size getOriginalSize() const;
    /// What was left, inside the whole picture, in points.
    Rect getTrimmedRectInOriginal() const;

    /// Sprites that show the frame take its anchor point, if it has one.
    bool hasAnchorPoint() const { return _hasAnchorPoint; }
    const Vec2& getAnchorPoint() const { return _anchorPoint; }
    void setAnchorPoint(const Vec2& point) {
        _anchorPoint = point;
        _hasAnchorPoint = true;
    }
    bool hasPolygonInfo() const { return _polygonInfo.getVertCount() > 0; }
    const PolygonInfo& getPolygonInfo() const { return _polygonInfo; }
    void setPolygonInfo(const PolygonInfo& info) { _polygonInfo = info; }
    /// The texture was loaded at half its size.
    bool isLowRes() const { return _lowRes; }
    void setLowRes(bool lowRes) { _lowRes = lowRes; }

private:
    RefPtr<Texture2D> _texture;
    std::string _textureFilename;
    Rect _rectInPixels;
    Vec2 _offsetInPixels;
    Size _originalSizeInPixels;
    Vec2 _anchorPoint;
    bool _rotated = false;
    bool _hasAnchorPoint = false;
    bool _lowRes = false;
    PolygonInfo _polygonInfo;
};

}  // namespace engine

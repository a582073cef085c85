#pragma once

#include "base/autoreleased.h"
#include "sprites/Sprite.h"

namespace engine::extension {

/// A sprite of the kind T that shows nothing itself. Its picture is a child of the same kind, scaled so that it fills a
/// given size whatever frame it shows; the stretchy sprite's own scale stays free for others to set.
template <typename T>
class StretchySprite : public T {
public:
    static StretchySprite* create() {
        return autoreleased(new StretchySprite,
                            [](StretchySprite& sprite) { return sprite.init() && sprite.createInnerSprite(); });
    }

    /// Zero leaves the picture its own size.
    void setStretchSize(const Size& size) {
        _stretchSize = size;
        updateStretch();
    }
    const Size& getStretchSize() const { return _stretchSize; }
    /// Effects are set on this one.
    T* getInnerSprite() const { return _inner; }

    // --- Passed on to the inner sprite, which isn't there yet while T initialises itself ---
    using T::setSpriteFrame;
    using T::setTexture;
    using T::setTextureRect;
    void setAnchorPoint(const Vec2& point) override {
        if (_inner) _inner->setAnchorPoint(point);
    }
    void setTexture(Texture2D* texture) override {
        if (_inner) _inner->setTexture(texture);
    }
    void setBlendFunc(const BlendFunc& blend) override {
        if (_inner) _inner->setBlendFunc(blend);
    }
    void setTextureRect(const Rect& rect) override {
        if (_inner) _inner->setTextureRect(rect);
        updateStretch();
    }
    void setSpriteFrame(SpriteFrame* frame) override {
        if (_inner) _inner->setSpriteFrame(frame);
        updateStretch();
    }

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override {
        if (_isWaitingForSize && _inner->checkAsyncTextureLoaded()) updateStretch();
        T::visit(renderer, parentTransform, parentFlags);
    }

protected:
    StretchySprite() {
        this->setCascadeColorEnabled(true);
        this->setCascadeOpacityEnabled(true);
    }

    bool createInnerSprite() {
        if (_inner) return true;
        _inner = T::create();
        if (_inner) this->addChild(_inner);
        return _inner;
    }

    void updateStretch() {
        if (!_inner) return;
        const Size& size = _inner->getContentSize();
        const bool stretches = !_stretchSize.equals(Size::ZERO);
        _isWaitingForSize = stretches && (size.width == 0 || size.height == 0);
        if (!stretches) return _inner->setScale(1);
        if (!_isWaitingForSize) _inner->setScale(_stretchSize.width / size.width, _stretchSize.height / size.height);
    }

private:
    RefPtr<T> _inner;
    Size _stretchSize;
    bool _isWaitingForSize = false;
};

}  // namespace engine::extension

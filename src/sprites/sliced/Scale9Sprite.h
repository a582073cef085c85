#pragma once

#include "sprites/sliced/SlicedSprite.h"

namespace engine::extension {

/// A panel: four corners, and between them edges and a centre that are stretched or tiled. An image without cap insets
/// is cut into thirds. The names of its pieces end in "TL.png", "T.png", "TR.png", "L.png", "C.png" and so on.
class Scale9Sprite : public SlicedSprite {
public:
    /// Empty, until one of the initialisers is called.
    static Scale9Sprite* create();
    static Scale9Sprite* create(const std::string& file, const Rect& rect = {}, const Rect& capInsets = {});
    static Scale9Sprite* createWithPlist(const std::string& plist, bool antiAlias);
    static Scale9Sprite* createWithGroupName(const std::string& name);
    static Scale9Sprite* createWithRepeatFile(const std::string& name, bool useExistFrames);
    static Scale9Sprite* createWithImageName(const std::string& name, bool repeat, bool useExistFrames);
    static Scale9Sprite* createWithSpriteFrame(SpriteFrame* frame, const Rect& capInsets = {});
    static Scale9Sprite* createWithSpriteFrameName(const std::string& name, const Rect& capInsets = {});

    bool initWithPlist(const std::string& plist, bool antiAlias) { return loadSheet(plist, antiAlias); }
    bool initWithGroupName(const std::string& name);
    bool initWithRepeatFile(const std::string& name, bool useExistFrames) {
        return loadTiledPieces(name, useExistFrames);
    }
    bool initWithImageName(const std::string& name, bool repeat, bool useExistFrames) {
        return loadImage(name, repeat, useExistFrames);
    }
    /// A part of the batch's texture, as an image.
    bool initWithBatchNode(const SpriteBatchNode& batch, const Rect& rect, bool rotated, const Rect& capInsets = {});

private:
    Scale9Sprite() : SlicedSprite(kind()) {}
    static const Kind& kind();
    Rect centreOf(const Size& naturalSize) const override;
};

}  // namespace engine::extension

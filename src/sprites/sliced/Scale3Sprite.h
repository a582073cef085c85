#pragma once

#include "sprites/sliced/SlicedSprite.h"

namespace engine::extension {

/// A bar: two caps, and between them a centre that is stretched or tiled. Across the bar all three are stretched.
/// The names of its pieces end in "L.png", "C.png" and "R.png", or in "T.png", "C.png" and "B.png" when it stands.
class Scale3Sprite : public SlicedSprite {
public:
    /// Empty, until one of the initialisers is called.
    static Scale3Sprite* create();
    static Scale3Sprite* createWithPlist(const std::string& plist, bool horizontal, bool antiAlias);
    static Scale3Sprite* createWithGroupName(const std::string& name, bool horizontal);
    static Scale3Sprite* createWithRepeatFile(const std::string& name, bool horizontal, bool useExistFrames);
    static Scale3Sprite* createWithImageName(const std::string& name, bool horizontal, bool repeat,
                                             bool useExistFrames);
    static Scale3Sprite* createWithSpriteFrame(SpriteFrame* frame, const Rect& capInsets = {});
    static Scale3Sprite* createWithSpriteFrameName(const std::string& name, const Rect& capInsets = {});

    bool initWithPlist(const std::string& plist, bool horizontal, bool antiAlias);
    bool initWithGroupName(const std::string& name, bool horizontal);
    bool initWithRepeatFile(const std::string& name, bool horizontal, bool useExistFrames);
    bool initWithImageName(const std::string& name, bool horizontal, bool repeat, bool useExistFrames);

private:
    Scale3Sprite() : SlicedSprite(kindOf(true)) {}
    static const Kind& kindOf(bool horizontal);
    Rect centreOf(const Size& naturalSize) const override;
};

}  // namespace engine::extension

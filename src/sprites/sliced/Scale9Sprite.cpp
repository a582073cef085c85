#include "sprites/sliced/Scale9Sprite.h"

#include "base/autoreleased.h"
#include "files/withSlashes.h"
#include "sprites/SpriteBatchNode.h"

namespace engine::extension {

const SlicedSprite::Kind& Scale9Sprite::kind() {
    // The corners first: their suffixes end in those of the edges.
    static constexpr PieceName pieces[] = {
        {"TL.png", 0, 2, "CCScale9Sprite topLeftFrame create failed!"},
        {"TR.png", 2, 2, "CCScale9Sprite topRightFrame create failed!"},
        {"BL.png", 0, 0, "CCScale9Sprite bottomLeft create failed!"},
        {"BR.png", 2, 0, "CCScale9Sprite bottomRight create failed!"},
        {"C.png", 1, 1, "CCScale9Sprite centerFrame create failed!"},
        {"T.png", 1, 2, "CCScale9Sprite topFrame create failed!"},
        {"B.png", 1, 0, "CCScale9Sprite bottomFrame create failed!"},
        {"L.png", 0, 1, "CCScale9Sprite leftFrame create failed"},
        {"R.png", 2, 1, "CCScale9Sprite rightFrame create failed!"},
    };
    static constexpr Kind nineSlices = {pieces, true, true, 0.5f, "ERROR!", "s9s"};
    return nineSlices;
}

Scale9Sprite* Scale9Sprite::create() {
    return autoreleased(new Scale9Sprite, &Scale9Sprite::init);
}
Scale9Sprite* Scale9Sprite::create(const std::string& file, const Rect& rect, const Rect& capInsets) {
    return autoreleased(new Scale9Sprite, [&](auto& sprite) { return sprite.initWithFile(file, rect, capInsets); });
}
Scale9Sprite* Scale9Sprite::createWithPlist(const std::string& plist, bool antiAlias) {
    return autoreleased(new Scale9Sprite, &Scale9Sprite::initWithPlist, plist, antiAlias);
}
Scale9Sprite* Scale9Sprite::createWithGroupName(const std::string& name) {
    return autoreleased(new Scale9Sprite, &Scale9Sprite::initWithGroupName, name);
}
Scale9Sprite* Scale9Sprite::createWithRepeatFile(const std::string& name, bool useExistFrames) {
    return autoreleased(new Scale9Sprite, &Scale9Sprite::initWithRepeatFile, name, useExistFrames);
}
Scale9Sprite* Scale9Sprite::createWithImageName(const std::string& name, bool repeat, bool useExistFrames) {
    return autoreleased(new Scale9Sprite, &Scale9Sprite::initWithImageName, name, repeat, useExistFrames);
}
Scale9Sprite* Scale9Sprite::createWithSpriteFrame(SpriteFrame* frame, const Rect& capInsets) {
    return autoreleased(new Scale9Sprite, [&](auto& sprite) { return sprite.initWithSpriteFrame(frame, capInsets); });
}
Scale9Sprite* Scale9Sprite::createWithSpriteFrameName(const std::string& name, const Rect& capInsets) {
    return autoreleased(new Scale9Sprite,
                        [&](auto& sprite) { return sprite.initWithSpriteFrameName(name, capInsets); });
}

bool Scale9Sprite::initWithGroupName(const std::string& name) {
    // The dot stays: "frame.png" names the frames "frame.C.png" and so on.
    const size_t dot = name.rfind('.');
    return loadGroup(withSlashes(dot == name.npos ? name : name.substr(0, dot + 1)));
}

bool Scale9Sprite::initWithBatchNode(const SpriteBatchNode& batch, const Rect& rect, bool rotated,
                                     const Rect& capInsets) {
    return updateWithSprite(Sprite::createWithTexture(batch.getTexture()), rect, rotated, {}, rect.size, capInsets);
}

Rect Scale9Sprite::centreOf(const Size& naturalSize) const {
    if (hasCapInsets()) return getCapInsets();
    const float width = naturalSize.width / 3, height = naturalSize.height / 3;
    return {width, height, width, height};
}

}  // namespace engine::extension

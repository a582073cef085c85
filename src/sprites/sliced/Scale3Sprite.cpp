#include "sprites/sliced/Scale3Sprite.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "files/withSlashes.h"

namespace engine::extension {

const SlicedSprite::Kind& Scale3Sprite::kindOf(bool horizontal) {
    static constexpr PieceName centre = {"C.png", 1, 1, "Scale3Sprite centreFrame failed!"};
    static constexpr PieceName inARow[] = {{"L.png", 0, 1, "ERROR:Scale3Sprite leftFrame failed"},
                                           {"R.png", 2, 1, "Scale3Sprite rightFrame create failed!"},
                                           centre};
    static constexpr PieceName inAColumn[] = {{"T.png", 1, 2, "Scale3Sprite topFrame create failed"},
                                              {"B.png", 1, 0, "Scale3Sprite bottomFrame create failed!"},
                                              centre};
    static constexpr Kind lying = {inARow, true, false, 0, "Error!", "s3s"};
    static constexpr Kind standing = {inAColumn, false, true, 0, "Error!", "s3s"};
    return horizontal ? lying : standing;
}

Scale3Sprite* Scale3Sprite::create() {
    return autoreleased(new Scale3Sprite, &Scale3Sprite::init);
}
Scale3Sprite* Scale3Sprite::createWithPlist(const std::string& plist, bool horizontal, bool antiAlias) {
    return autoreleased(new Scale3Sprite, &Scale3Sprite::initWithPlist, plist, horizontal, antiAlias);
}
Scale3Sprite* Scale3Sprite::createWithGroupName(const std::string& name, bool horizontal) {
    return autoreleased(new Scale3Sprite, &Scale3Sprite::initWithGroupName, name, horizontal);
}
Scale3Sprite* Scale3Sprite::createWithRepeatFile(const std::string& name, bool horizontal, bool useExistFrames) {
    return autoreleased(new Scale3Sprite,
                        [&](auto& sprite) { return sprite.initWithRepeatFile(name, horizontal, useExistFrames); });
}
Scale3Sprite* Scale3Sprite::createWithImageName(const std::string& name, bool horizontal, bool repeat,
                                                bool useExistFrames) {
    return autoreleased(new Scale3Sprite, [&](auto& sprite) {
        return sprite.initWithImageName(name, horizontal, repeat, useExistFrames);
    });
}
Scale3Sprite* Scale3Sprite::createWithSpriteFrame(SpriteFrame* frame, const Rect& capInsets) {
    return autoreleased(new Scale3Sprite, [&](auto& sprite) { return sprite.initWithSpriteFrame(frame, capInsets); });
}
Scale3Sprite* Scale3Sprite::createWithSpriteFrameName(const std::string& name, const Rect& capInsets) {
    Scale3Sprite* bar =
        autoreleased(new Scale3Sprite, [&](auto& sprite) { return sprite.initWithSpriteFrameName(name, capInsets); });
    if (!bar) log("Could not allocate Scale3Sprite()");
    return bar;
}

bool Scale3Sprite::initWithPlist(const std::string& plist, bool horizontal, bool antiAlias) {
    _kind = &kindOf(horizontal);
    return loadSheet(plist, antiAlias);
}

bool Scale3Sprite::initWithGroupName(const std::string& name, bool horizontal) {
    _kind = &kindOf(horizontal);
    return loadGroup(withSlashes(name.substr(0, name.rfind('.'))));
}

bool Scale3Sprite::initWithRepeatFile(const std::string& name, bool horizontal, bool useExistFrames) {
    _kind = &kindOf(horizontal);
    return loadTiledPieces(name, useExistFrames);
}

bool Scale3Sprite::initWithImageName(const std::string& name, bool horizontal, bool repeat, bool useExistFrames) {
    _kind = &kindOf(horizontal);
    return loadImage(name, repeat, useExistFrames);
}

Rect Scale3Sprite::centreOf(const Size& naturalSize) const {
    const Rect& centre = getCapInsets();
    return _kind->slicesX ? Rect(centre.origin.x, 0, centre.size.width, naturalSize.height)
                          : Rect(0, centre.origin.y, naturalSize.width, centre.size.height);
}

}  // namespace engine::extension

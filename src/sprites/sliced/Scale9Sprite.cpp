#include "sprites/sliced/Scale9Sprite.h"

#include "sprites/made.h"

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
    static constexpr Kind nineSlices = {pieces, true, true, "ERROR!", "s9s"};
    return nineSlices;
}

Scale9Sprite* Scale9Sprite::create() {
    return made(new Scale9Sprite, [](Node& sprite) { return sprite.init(); });
}

bool Scale9Sprite::initWithGroupName(const std::string& name) {
    // The dot stays: "frame.png" names the frames "frame.C.png" and so on.
    const size_t dot = name.rfind('.');
    return loadGroup(withSlashes(dot == name.npos ? name : name.substr(0, dot + 1)));
}

Rect Scale9Sprite::centreOf(const Size& naturalSize) const {
    if (!getCapInsets().equals(Rect::ZERO)) return getCapInsets();
    const float width = naturalSize.width / 3, height = naturalSize.height / 3;
    return {width, height, width, height};
}

}  // namespace engine::extension

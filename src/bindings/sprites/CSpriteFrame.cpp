#include "script/ScriptType.h"
#include "sprites/SpriteFrame.h"

namespace engine {

static SpriteFrame* createFrame(Texture2D* texture, const Rect& rect, bool rotated) {
    return texture ? SpriteFrame::createWithTexture(texture, rect, rotated, {}, rect.size) : nullptr;
}

static constexpr ScriptMethod frameMethods[] = {
    method<"SpriteFrame", "IsRotated", [](SpriteFrame& frame) { return frame.isRotated(); }>("IsRotated"),
    method<"SpriteFrame", "GetRect", [](SpriteFrame& frame) { return frame.getRect(); }>("GetRect"),
    method<"SpriteFrame", "GetOriginalSize", [](SpriteFrame& frame) { return frame.getOriginalSize(); }>(
        "GetOriginalSize"),
    method<"SpriteFrame", "GetTexture", [](SpriteFrame& frame) { return frame.getTexture(); }>("GetTexture"),
    method<"SpriteFrame", "GetOffset", [](SpriteFrame& frame) { return frame.getOffset(); }>("GetOffset"),
};

extern ScriptType cSpriteFrame;
ScriptType cSpriteFrame{
    .name = "CSpriteFrame",
    .wraps = &scriptTypeOf<SpriteFrame>,
    .methods = frameMethods,
    .creator =
        creator<[](Texture2D* texture, Rect rect, Opt<bool> rotated) { return createFrame(texture, rect, rotated); }>(
            "(texture, x, y, width, height)", "isRotated"),
    .creationError = "SpriteFrame",
};

}  // namespace engine

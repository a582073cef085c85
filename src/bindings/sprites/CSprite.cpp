#include <stdexcept>

#include "base/log.h"
#include "renderer/textures/PixelFormatOverride.h"
#include "script/ScriptType.h"
#include "sprites/Sprite.h"
#include "sprites/SpriteFrame.h"

namespace engine {

extern ScriptType cNode;

/// Scripts leave a rectangle out, or give zeros, for the whole picture.
using OptRect = Opt<float>;
static bool isGiven(const Rect& rect) {
    return !rect.equals(Rect::ZERO);
}

static Sprite* createWithFile(const std::string& file, const Rect& rect, int format) {
    const PixelFormatOverride override(format);
    return isGiven(rect) ? Sprite::create(file, rect) : Sprite::create(file);
}
static Sprite* createWithTexture(Texture2D& texture, const Rect& rect, bool rotated) {
    return isGiven(rect) ? Sprite::createWithTexture(&texture, rect, rotated) : Sprite::createWithTexture(&texture);
}
static bool initWithFile(Sprite& sprite, const std::string& file, const Rect& rect, int format) {
    const PixelFormatOverride override(format);
    return isGiven(rect) ? sprite.initWithFile(file, rect) : sprite.initWithFile(file);
}
static bool initWithTexture(Sprite& sprite, Texture2D& texture, const Rect& rect, bool rotated) {
    return isGiven(rect) ? sprite.initWithTexture(&texture, rect, rotated) : sprite.initWithTexture(&texture);
}
static bool initWithPolyData(Sprite& sprite, Texture2D* texture, const std::vector<int>& vertices,
                             const std::vector<int>& verticesUV, const std::vector<int>& triangles, Opt<float> width,
                             Opt<float> height) {
    if (!texture) {
        logDebugError("Texture should not empty");
        throw std::runtime_error("Texture should not empty");
    }
    return sprite.initWithPolygonData(texture, {width, height}, vertices, verticesUV, triangles);
}

static constexpr ScriptMethod spriteMethods[] = {
    function<[](const std::string& file, OptRect x, OptRect y, OptRect width, OptRect height, Opt<int, -1> format) {
        return Owned<Sprite>{createWithFile(file, {x, y, width, height}, format)};
    }>("CreateWithFile(file)", "x", "y", "width", "height", "pixelFormat"),
    function<[](Texture2D& texture, OptRect x, OptRect y, OptRect width, OptRect height, Opt<bool> rotated) {
        return Owned<Sprite>{createWithTexture(texture, {x, y, width, height}, rotated)};
    }>("CreateWithTexture(texture)", "x", "y", "width", "height", "rotated"),
    function<[](SpriteFrame& frame) { return Owned<Sprite>{Sprite::createWithSpriteFrame(&frame)}; }>(
        "CreateWithSpriteFrame(frame)"),
    function<[](const std::string& name) { return Owned<Sprite>{Sprite::createWithSpriteFrameName(name)}; }>(
        "CreateWithSpriteFrameName(name)"),
    method<"Sprite", "InitWithFile",
           [](Sprite& sprite, const std::string& file, OptRect x, OptRect y, OptRect width, OptRect height,
              Opt<int, -1> format) {
               return initWithFile(sprite, file, {x, y, width, height}, format);
           }>("InitWithFile(file)", "x", "y", "width", "height", "pixelFormat"),
    method<"Sprite", "InitWithTexture",
           [](Sprite& sprite, Texture2D& texture, OptRect x, OptRect y, OptRect width, OptRect height,
              Opt<bool> rotated) {
               return initWithTexture(sprite, texture, {x, y, width, height}, rotated);
           }>("InitWithTexture(texture)", "x", "y", "width", "height", "rotated"),
    method<"Sprite", "InitWithSpriteFrame",
           [](Sprite& sprite, SpriteFrame& frame) { return sprite.initWithSpriteFrame(&frame); }>(
        "InitWithSpriteFrame(frame)"),
    method<"Sprite", "InitWithSpriteFrameName",
           [](Sprite& sprite, const std::string& name) { return sprite.initWithSpriteFrameName(name); }>(
        "InitWithSpriteFrameName(name)"),
    method<"Sprite", "InitWithPolyData", initWithPolyData>(
        "InitWithPolyData(texture, vertices, textureVertices, triangles)", "width", "height"),

    method<"Sprite", "SetBlendFunc", [](Sprite& sprite, BlendFunc blend) { sprite.setBlendFunc(blend); }>(
        "SetBlendFunc(source, destination)"),
    method<"Sprite", "getBlendFunc", [](Sprite& sprite) { return sprite.getBlendFunc(); }>("GetBlendFunc"),
    method<"Sprite", "SetTexture", [](Sprite& sprite, Texture2D& texture) { sprite.setTexture(&texture); }>(
        "SetTexture(texture)"),
    method<"Sprite", "getTexture", [](Sprite& sprite) { return sprite.getTexture(); }>("GetTexture"),
    method<"Sprite", "SetTextureRect", [](Sprite& sprite, Rect rect) { sprite.setTextureRect(rect); }>(
        "SetTextureRect(x, y, width, height)"),
    method<"Sprite", "getTextureRect", [](Sprite& sprite) { return sprite.getTextureRect(); }>("GetTextureRect"),
    method<"Sprite", "SetSpriteFrame", [](Sprite& sprite, SpriteFrame& frame) { sprite.setSpriteFrame(&frame); }>(
        "SetSpriteFrame(frame)"),
    method<"Sprite", "SetFlippedX", [](Sprite& sprite, bool flipped) { sprite.setFlippedX(flipped); }>(
        "SetFlippedX(flipped)"),
    method<"Sprite", "isFlippedX", [](Sprite& sprite) { return sprite.isFlippedX(); }>("IsFlippedX"),
    method<"Sprite", "SetFlippedY", [](Sprite& sprite, bool flipped) { sprite.setFlippedY(flipped); }>(
        "SetFlippedY(flipped)"),
    method<"Sprite", "isFlippedY", [](Sprite& sprite) { return sprite.isFlippedY(); }>("IsFlippedY"),
    method<"Sprite", "getSourceColorRect", [](Sprite& sprite) { return sprite.getSourceColorRect(); }>(
        "GetSourceColorRect"),
    method<"Sprite", "setFixStrechTexel", [](Sprite& sprite, Opt<bool, true> fix) { sprite.setFixStrechTexel(fix); }>(
        "SetFixStrechTexel", "fix"),
};

extern ScriptType cSprite;
ScriptType cSprite{
    .name = "CSprite",
    .wraps = &scriptTypeOf<Sprite>,
    .methods = spriteMethods,
    .ancestor = &cNode,
    .creator = creator<[](AnyArguments) { return Sprite::create(); }>(),
};

}  // namespace engine

#include "bindings/sprites/slicedMethods.h"
#include "sprites/sliced/Scale9Sprite.h"

namespace engine {

using namespace sliced;
using extension::Scale9Sprite;
extern ScriptType cNode;

static Scale9Sprite* createAsAsked(Name name, OptFormat format, OptFlag repeat, OptFlag useExistFrames, OptFlag empty,
                                   OptFlag antiAlias) {
    if (empty) return Scale9Sprite::create();
    return orRaise(repeat           ? create(format, &Scale9Sprite::initWithRepeatFile, name, useExistFrames)
                   : useExistFrames ? create(format, &Scale9Sprite::initWithGroupName, name)
                                    : create(format, &Scale9Sprite::initWithPlist, name, antiAlias),
                   "CScale9Sprite");
}

static constexpr ScriptMethod scale9Methods[] = {
    function<[](Name name, OptFormat format, OptFlag useExistFrames) {
        return Owned<Scale9Sprite>{create(format, &Scale9Sprite::initWithRepeatFile, name, useExistFrames)};
    }>("CreateWithRepeatFile", "pixelFormat", "useExistFrames"),
    function<[](Name name, OptFormat format, OptFlag repeat, OptFlag useExistFrames) {
        return Owned<Scale9Sprite>{create(format, &Scale9Sprite::initWithImageName, name, repeat, useExistFrames)};
    }>("CreateWithImageName", "pixelFormat", "repeat", "useExistFrames"),
    method<"Scale9Sprite", "InitWithPlist",
           [](Scale9Sprite& sprite, Name plist, OptFormat format, OptFlag antiAlias) {
               return load(sprite, format, &Scale9Sprite::initWithPlist, plist, antiAlias);
           }>("InitWithPlist", "pixelFormat", "plistAntiAlias"),
    method<"Scale9Sprite", "InitWithGroupName",
           [](Scale9Sprite& sprite, Name name, OptFormat format) {
               return load(sprite, format, &Scale9Sprite::initWithGroupName, name);
           }>("InitWithGroupName", "pixelFormat"),
    method<"Scale9Sprite", "InitWithRepeatFile",
           [](Scale9Sprite& sprite, Name name, OptFormat format, OptFlag useExistFrames) {
               return load(sprite, format, &Scale9Sprite::initWithRepeatFile, name, useExistFrames);
           }>("InitWithRepeatFile", "pixelFormat", "useExistFrames"),
    method<"Scale9Sprite", "InitWithImageName",
           [](Scale9Sprite& sprite, Name name, OptFormat format, OptFlag repeat, OptFlag useExistFrames) {
               return load(sprite, format, &Scale9Sprite::initWithImageName, name, repeat, useExistFrames);
           }>("InitWithImageName", "pixelFormat", "repeat", "useExistFrames"),
};

static ScriptType slicedAncestor{.name = "CSlicedSprite", .methods = sharedMethods<"Scale9Sprite">, .ancestor = &cNode};

extern ScriptType cScale9Sprite;
ScriptType cScale9Sprite{
    .name = "CScale9Sprite",
    .wraps = &scriptTypeOf<Scale9Sprite>,
    .methods = scale9Methods,
    .ancestor = &slicedAncestor,
    .creator = creator<createAsAsked>("pixelFormat", "repeat", "useExistFrames", "empty", "plistAntiAlias"),
    .creationError = "CScale9Sprite",
};

}  // namespace engine

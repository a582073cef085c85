#include "bindings/sprites/slicedMethods.h"
#include "sprites/sliced/Scale3Sprite.h"

namespace engine {

using namespace sliced;
using extension::Scale3Sprite;
extern ScriptType cNode;

static Scale3Sprite* createAsAsked(Name name, bool horizontal, OptFormat format, OptFlag repeat, OptFlag useExistFrames,
                                   OptFlag empty, OptFlag antiAlias) {
    if (empty) return Scale3Sprite::create();
    return orRaise(repeat ? create(format, &Scale3Sprite::initWithRepeatFile, name, horizontal, useExistFrames)
                   : useExistFrames ? create(format, &Scale3Sprite::initWithGroupName, name, horizontal)
                                    : create(format, &Scale3Sprite::initWithPlist, name, horizontal, antiAlias),
                   "CScale3Sprite");
}

static constexpr ScriptMethod scale3Methods[] = {
    function<[](Name name, bool horizontal, OptFormat format, OptFlag useExistFrames) {
        return Owned<Scale3Sprite>{create(format, &Scale3Sprite::initWithRepeatFile, name, horizontal, useExistFrames)};
    }>("CreateWithRepeatFile", "pixelFormat", "useExistFrames"),
    function<[](Name name, bool horizontal, OptFormat format, OptFlag repeat, OptFlag useExistFrames) {
        return Owned<Scale3Sprite>{
            create(format, &Scale3Sprite::initWithImageName, name, horizontal, repeat, useExistFrames)};
    }>("CreateWithImageName", "pixelFormat", "repeat", "useExistFrames"),
    method<"Scale3Sprite", "InitWithPlist",
           [](Scale3Sprite& sprite, Name plist, bool horizontal, OptFormat format, OptFlag antiAlias) {
               return load(sprite, format, &Scale3Sprite::initWithPlist, plist, horizontal, antiAlias);
           }>("InitWithPlist", "pixelFormat", "plistAntiAlias"),
    method<"Scale3Sprite", "InitWithGroupName",
           [](Scale3Sprite& sprite, Name name, bool horizontal, OptFormat format) {
               return load(sprite, format, &Scale3Sprite::initWithGroupName, name, horizontal);
           }>("InitWithGroupName", "pixelFormat"),
    method<"Scale3Sprite", "InitWithRepeatFile",
           [](Scale3Sprite& sprite, Name name, bool horizontal, OptFormat format, OptFlag useExistFrames) {
               return load(sprite, format, &Scale3Sprite::initWithRepeatFile, name, horizontal, useExistFrames);
           }>("InitWithRepeatFile", "pixelFormat", "useExistFrames"),
    method<"Scale3Sprite", "InitWithImageName",
           [](Scale3Sprite& sprite, Name name, bool horizontal, OptFormat format, OptFlag repeat,
              OptFlag useExistFrames) {
               return load(sprite, format, &Scale3Sprite::initWithImageName, name, horizontal, repeat, useExistFrames);
           }>("InitWithImageName", "pixelFormat", "repeat", "useExistFrames"),
};

static ScriptType slicedAncestor{.name = "CSlicedSprite", .methods = sharedMethods<"Scale3Sprite">, .ancestor = &cNode};

extern ScriptType cScale3Sprite;
ScriptType cScale3Sprite{
    .name = "CScale3Sprite",
    .wraps = &scriptTypeOf<Scale3Sprite>,
    .methods = scale3Methods,
    .ancestor = &slicedAncestor,
    .creator = creator<createAsAsked>("pixelFormat", "repeat", "useExistFrames", "empty", "plistAntiAlias"),
    .creationError = "CScale3Sprite",
};

}  // namespace engine

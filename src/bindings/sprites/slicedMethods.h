#pragma once

#include <string>

#include "renderer/textures/PixelFormatOverride.h"
#include "script/ScriptType.h"
#include "sprites/sliced/SlicedSprite.h"

// The script types of three-slice and nine-slice sprites. They differ in one argument: `Axis` is the bool that tells
// whether a bar is horizontal, and nothing for a panel.

namespace engine::sliced {

using extension::SlicedSprite;

/// Each loads while the script's pixel format holds.
template <typename T, FixedText TypeName, typename... Axis>
struct Loading {
    using Name = const std::string&;
    using Format = Opt<int, -1>;
    using Flag = Opt<bool>;

    static constexpr const char* named(const char* panelMethod, const char* barMethod) {
        return sizeof...(Axis) > 0 ? barMethod : panelMethod;
    }
    /// The type, when it is called, gives a sprite or raises.
    static T* create(Name name, Axis... axis, Format format, Flag repeat, Flag useExistFrames, Flag empty,
                     Flag antiAlias) {
        if (empty) return T::create();
        const PixelFormatOverride override(format);
        T* sprite = repeat           ? T::createWithRepeatFile(name, axis..., useExistFrames)
                    : useExistFrames ? T::createWithGroupName(name, axis...)
                                     : T::createWithPlist(name, axis..., antiAlias);
        if (!sprite) PyErr_SetString(PyExc_Exception, TypeName.text);
        return sprite;
    }
    static Owned<T> createWithRepeatFile(Name name, Axis... axis, Format format, Flag useExistFrames) {
        const PixelFormatOverride override(format);
        return {T::createWithRepeatFile(name, axis..., useExistFrames)};
    }
    static Owned<T> createWithImageName(Name name, Axis... axis, Format format, Flag repeat, Flag useExistFrames) {
        const PixelFormatOverride override(format);
        return {T::createWithImageName(name, axis..., repeat, useExistFrames)};
    }

    static bool initWithPlist(T& sprite, Name plist, Axis... axis, Format format, Flag antiAlias) {
        const PixelFormatOverride override(format);
        return sprite.initWithPlist(plist, axis..., antiAlias);
    }
    static bool initWithGroupName(T& sprite, Name name, Axis... axis, Format format) {
        const PixelFormatOverride override(format);
        return sprite.initWithGroupName(name, axis...);
    }
    static bool initWithRepeatFile(T& sprite, Name name, Axis... axis, Format format, Flag useExistFrames) {
        const PixelFormatOverride override(format);
        return sprite.initWithRepeatFile(name, axis..., useExistFrames);
    }
    static bool initWithImageName(T& sprite, Name name, Axis... axis, Format format, Flag repeat, Flag useExistFrames) {
        const PixelFormatOverride override(format);
        return sprite.initWithImageName(name, axis..., repeat, useExistFrames);
    }
};

inline Size laidOutSize(SlicedSprite& sprite) {
    sprite.updateLayout();
    return sprite.getContentSize();
}

template <FixedText Class, typename Load>
inline constexpr ScriptMethod methods[] = {
    function<Load::createWithRepeatFile>(
        Load::named("CreateWithRepeatFile(file)", "CreateWithRepeatFile(file, horizontal)"), "pixelFormat",
        "useExistFrames"),
    function<Load::createWithImageName>(
        Load::named("CreateWithImageName(name)", "CreateWithImageName(name, horizontal)"), "pixelFormat", "repeat",
        "useExistFrames"),
    method<Class, "InitWithPlist", Load::initWithPlist>(
        Load::named("InitWithPlist(plist)", "InitWithPlist(plist, horizontal)"), "pixelFormat", "plistAntiAlias"),
    method<Class, "InitWithGroupName", Load::initWithGroupName>(
        Load::named("InitWithGroupName(name)", "InitWithGroupName(name, horizontal)"), "pixelFormat"),
    method<Class, "InitWithRepeatFile", Load::initWithRepeatFile>(
        Load::named("InitWithRepeatFile(file)", "InitWithRepeatFile(file, horizontal)"), "pixelFormat",
        "useExistFrames"),
    method<Class, "InitWithImageName", Load::initWithImageName>(
        Load::named("InitWithImageName(name)", "InitWithImageName(name, horizontal)"), "pixelFormat", "repeat",
        "useExistFrames"),

    // One short, and scripts count on that.
    method<"Node", "getChildrenCount", [](SlicedSprite& s) { return s.getChildrenCount() - 1; }>("GetChildrenCount"),
    method<Class, "GetChildren", [](SlicedSprite& s) { return makeTupleOf(s.getChildren()); }>("GetChildren"),
    method<Class, "SetOpacityModifyRGB", [](SlicedSprite& s, bool modify) { s.setOpacityModifyRGB(modify); }>(
        "SetOpacityModifyRGB(enabled)"),
    method<Class, "isOpacityModifyRGB", [](SlicedSprite& s) { return s.isOpacityModifyRGB(); }>("IsOpacityModifyRGB"),
    method<Class, "SetGrey", [](SlicedSprite& s, bool grey) { s.setGrey(grey); }>("SetGrey(grey)"),
    method<Class, "isGrey", [](SlicedSprite& s) { return s.isGrey(); }>("IsGrey"),
    method<Class, "SetLight", [](SlicedSprite& s, int level) { s.setLight(level); }>("SetLight(level)"),
    method<Class, "SetCapInsets", [](SlicedSprite& s, Rect centre) { s.setCapInsets(centre); }>(
        "SetCapInsets(x, y, width, height)"),
    method<Class, "GetContentSize", laidOutSize>("GetContentSize"),
};

}  // namespace engine::sliced

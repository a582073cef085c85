#pragma once

#include <string>

#include "renderer/textures/PixelFormatOverride.h"
#include "script/ScriptType.h"
#include "sprites/sliced/SlicedSprite.h"

// What the script types of three-slice and nine-slice sprites share.

namespace engine::sliced {

using extension::SlicedSprite;
using Name = const std::string&;
using OptFormat = Opt<int, -1>;
using OptFlag = Opt<bool>;

/// Calls an initialiser while the script's pixel format holds.
template <typename T, typename... Parameters, typename... Arguments>
bool load(T& sprite, int format, bool (T::*initialise)(Parameters...), const Arguments&... arguments) {
    const PixelFormatOverride override(format);
    return (sprite.*initialise)(arguments...);
}

/// The same for a new sprite; null when it fails.
template <typename T, typename... Parameters, typename... Arguments>
T* create(int format, bool (T::*initialise)(Parameters...), const Arguments&... arguments) {
    T* sprite = T::create();
    return load(*sprite, format, initialise, arguments...) ? sprite : nullptr;
}

/// A type that is called gives a sprite or raises.
template <typename T>
T* orRaise(T* sprite, const char* typeName) {
    if (!sprite) PyErr_SetString(PyExc_Exception, typeName);
    return sprite;
}

inline PyObject* childrenOf(SlicedSprite& sprite) {
    const PyOwned list(toScript(sprite.getChildren()));
    return list ? PyList_AsTuple(list.get()) : nullptr;
}

inline Size laidOutSize(SlicedSprite& sprite) {
    sprite.updateLayout();
    return sprite.getContentSize();
}

/// For an ancestor of such a type, which scripts never see by itself.
template <FixedText Class>
inline constexpr ScriptMethod sharedMethods[] = {
    // One short, and scripts count on that.
    method<"Node", "getChildrenCount", [](SlicedSprite& s) { return s.getChildrenCount() - 1; }>("GetChildrenCount"),
    method<Class, "GetChildren", childrenOf>("GetChildren"),
    method<Class, "SetOpacityModifyRGB", [](SlicedSprite& s, bool modify) { s.setOpacityModifyRGB(modify); }>(
        "SetOpacityModifyRGB"),
    method<Class, "isOpacityModifyRGB", [](SlicedSprite& s) { return s.isOpacityModifyRGB(); }>("IsOpacityModifyRGB"),
    method<Class, "SetGrey", [](SlicedSprite& s, bool grey) { s.setGrey(grey); }>("SetGrey"),
    method<Class, "isGrey", [](SlicedSprite& s) { return s.isGrey(); }>("IsGrey"),
    method<Class, "SetLight", [](SlicedSprite& s, int level) { s.setLight(level); }>("SetLight"),
    method<Class, "SetCapInsets", [](SlicedSprite& s, Rect centre) { s.setCapInsets(centre); }>("SetCapInsets"),
    method<Class, "GetContentSize", laidOutSize>("GetContentSize"),
};

}  // namespace engine::sliced

#pragma once

#include <span>

#include "script/ScriptMethod.h"

namespace engine {

struct ScriptType;
/// What every wrapper has: the ancestor of all types that name no other.
extern ScriptType cRef;

/// A type that scripts see: a wrapper type for one engine class. A description is constant data; the interpreter's own
/// type object is filled from it when the type is added to its module.
///
///     static constexpr ScriptMethod spriteMethods[] = {
///         method<"Sprite", "setGrey", [](Sprite& s, bool grey) { s.setGrey(grey); }>("SetGrey(grey)"),
///         method<"Sprite", "getTexture", [](Sprite& s) { return s.getTexture(); }>("GetTexture"),
///     };
///     ScriptType cSprite{
///         .name = "CSprite",
///         .wraps = &scriptTypeOf<Sprite>,
///         .methods = spriteMethods,
///         .ancestor = &cNode,
///         .creator = creator<[](const char* file) { return Sprite::create(file); }>("(file)"),
///     };
///
/// What a function's parameters and results can be stands in scriptArguments.h and scriptResults.h. The compiler ends a
/// template argument at the first bare `>`: a comparison in such a function needs parentheses.
struct ScriptType {
    const char* name;
    /// &scriptTypeOf<T>: objects of class T that the engine hands to scripts get this type. One type a class.
    const ScriptType** wraps = nullptr;
    std::span<const ScriptMethod> methods = {};
    /// Its methods follow the type's own, which hide those of the same name.
    ScriptType* ancestor = &cRef;
    /// Makes the object of a wrapper that a script makes; without it such a wrapper stays empty.
    ScriptCreator creator = {};
    /// Text of the Exception that a creation with wrong arguments raises, once the interpreter's own error is printed.
    /// Null lets that one through.
    const char* creationError = nullptr;
    /// Do wrappers that scripts make leave their objects alone when they go?
    bool entrusted = false;
    const char* documentation = nullptr;

    PyTypeObject* python = nullptr;

    /// Fills the type object, once.
    bool prepare();
    /// Prepares the type and adds it to the module under its name, or under another.
    bool addTo(PyObject* module, const char* attribute = nullptr);
};

}  // namespace engine

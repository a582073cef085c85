#pragma once

#include <functional>
#include <string>
#include <vector>

#include "model/lights/ShadowCasting.h"
#include "script/ScriptType.h"

// Kinds of arguments that the script types of this folder share.

namespace engine {

extern ScriptType cNode;

/// A text that is empty when scripts leave it out.
struct OptString : std::string {};
template <>
struct Argument<OptString> : SingleArgument<OptString> {
    static constexpr int required = 0;
    static bool read(ArgumentCursor& cursor, OptString& result) {
        std::optional<std::string> text;
        if (!Argument<std::optional<std::string>>::read(cursor, text)) return false;
        result.assign(text.value_or(""));
        return true;
    }
};

/// A list, or None for an empty one.
template <typename T>
struct ListOrNone : std::vector<T> {};
template <typename T>
struct Argument<ListOrNone<T>> : SingleArgument<ListOrNone<T>> {
    static bool read(ArgumentCursor& cursor, ListOrNone<T>& result) {
        if (*cursor.next != Py_None) return Argument<std::vector<T>>::read(cursor, result);
        cursor.take();
        return true;
    }
};
using NameList = ListOrNone<std::string>;

template <typename T>
using OptObject = Opt<T*, nullptr>;
using OptGroundHeight = Opt<float, ShadowCasting::NO_HEIGHT>;

inline ShadowCasting shadowCastingOf(float groundHeight, int offsetX, int offsetZ) {
    return {static_cast<float>(offsetX), static_cast<float>(offsetZ), groundHeight};
}

/// Scripts name the flag of a camera or a light by the number of its bit.
constexpr uint32_t flagOfBit(int bit) {
    return 1u << (bit & 31);
}

/// Calls callable(0 or 1, argument), and keeps the argument until then. Empty for what can't be called.
std::function<void(bool)> callbackWithArgument(PyObject* callable, PyObject* argument);

}  // namespace engine

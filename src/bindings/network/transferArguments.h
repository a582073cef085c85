#pragma once

#include "script/ScriptMethod.h"

namespace engine {

/// A parameter that counts only as a list of texts: left out, or anything but a list, it is an empty one.
struct TextList {
    std::vector<std::string> texts;
};

template <>
struct Argument<TextList> : SingleArgument<TextList> {
    static constexpr int required = 0;
    static bool read(ArgumentCursor& cursor, TextList& result) {
        PyObject* item = cursor.take();
        if (!item || !PyList_Check(item)) return true;
        ArgumentCursor list{&item, &item + 1, cursor.signature};
        return Argument<std::vector<std::string>>::read(list, result.texts);
    }
};

/// One that must be a list of texts.
struct RequiredTextList : TextList {};

template <>
struct Argument<RequiredTextList> : SingleArgument<RequiredTextList> {
    static bool read(ArgumentCursor& cursor, RequiredTextList& result) {
        if (openSequence(*cursor.next, true)) return Argument<TextList>::read(cursor, result);
        cursor.take();
        return false;
    }
};

/// Empty when left out.
using OptionalText = std::optional<std::string>;

}  // namespace engine

#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "script/PyOwned.h"
#include "script/PyWrapper.h"
#include "script/ScriptCallback.h"
#include "script/scriptValueParts.h"

// How the arguments of a script's call become those of a C++ function: one Argument<P> for each kind of parameter. The
// rules are those of the interpreter's argument formats, which also do the work for every unusual object.

namespace engine {

/// The end of the text when it isn't there. The library's own search is no constant in a sanitizer build.
constexpr size_t findCharacter(char character, std::string_view text) {
    size_t place = 0;
    while (place < text.size() && text[place] != character) ++place;
    return place;
}

/// What a table says of a function: its name with those of its arguments, "SetPos(x, y)", and the keywords of the
/// arguments behind these, which scripts may give by name. The authors' page and error messages take all names from it.
struct ScriptSignature {
    const char* name = nullptr;
    /// "(x, y)": behind the name in the same text, or alone for a type's creation. Empty when the table names none.
    std::string_view arguments{};
    std::array<const char*, 14> keywords{};
    /// Of a type's creation: see ScriptType.
    const char* creationError = nullptr;
    /// The C++ function's type as the compiler spells it; null for one that parses its arguments itself, and says all
    /// of them in `arguments`.
    const char* spelling = nullptr;

    /// The name alone.
    constexpr std::string_view callName() const {
        const std::string_view whole = name;
        return whole.substr(0, findCharacter('(', whole));
    }
    constexpr int keywordCount() const {
        int count = 0;
        while (count < static_cast<int>(keywords.size()) && keywords[count]) ++count;
        return count;
    }
    /// How many arguments are named before the keywords.
    constexpr int positionalCount() const {
        int count = 0;
        while (!positionalName(count).empty()) ++count;
        return count;
    }
    /// Of the argument at this place among all; empty when it has no name.
    constexpr std::string_view argumentName(int place, int total) const {
        const int firstKeyword = total - keywordCount();
        return place < firstKeyword ? positionalName(place) : keywords[place - firstKeyword];
    }

private:
    constexpr std::string_view positionalName(int place) const {
        std::string_view rest = arguments.empty() ? ")" : arguments.substr(1);
        for (; place > 0 && findCharacter(',', rest) < rest.size(); --place)
            rest.remove_prefix(findCharacter(',', rest) + 2);
        return place > 0 ? "" : rest.substr(0, rest.find_first_of(",)"));
    }
};

/// The arguments of one call, taken from left to right. One that was left out is null or lies behind the end.
struct ArgumentCursor {
    PyObject* const* next;
    PyObject* const* end;
    const ScriptSignature* signature;
    /// What the call answers when reading stops; null while a Python error says it.
    PyObject* answer = nullptr;
    PyObject* const* first = next;

    PyObject* take() { return next != end ? *next++ : nullptr; }
};

// The slow paths of the readers below. They raise the interpreter's own errors.
bool parseArgument(PyObject* item, const char* format, void* result);
bool parseBytes(PyObject* item, std::string_view& result);
/// Null for None and for a wrapper whose object is gone; false for anything but a wrapper.
bool readObject(PyObject* item, Ref*& result);
bool refuseForeignObject(PyObject* item, const ScriptType* expected);
bool refuseMissingObject();
/// Names the argument in the error that it caused: "a float is required" becomes "x must be a float".
void nameArgumentInError(std::string_view name);
/// The same inside a list or tuple. Gives false.
bool refuseItem();
/// What PySequence_Fast gives; null for what is no sequence, or no list where only that will do, and for another size
/// than wanted.
PyOwned openSequence(PyObject* item, bool onlyList, Py_ssize_t size = -1);
bool refuseCallback(ArgumentCursor& cursor);

template <typename P>
struct Argument;

/// Parameters are read as values, except references to engine objects.
template <typename P>
using ArgumentKey = std::conditional_t<std::is_lvalue_reference_v<P> && std::derived_from<std::remove_cvref_t<P>, Ref>,
                                       P, std::remove_cvref_t<P>>;

/// A parameter that scripts may leave out.
template <typename T, auto Default = T{}>
struct Opt {
    T value = Default;
    operator T() const { return value; }
};

/// The last parameter of a function that accepts, and ignores, any further arguments.
struct AnyArguments {};

template <typename T>
struct SingleArgument {
    using Storage = T;
    static constexpr int items = 1;
    static constexpr int required = 1;
    static T& pass(T& value) { return value; }
};

template <std::floating_point T>
struct Argument<T> : SingleArgument<T> {
    static bool read(ArgumentCursor& cursor, T& result) {
        PyObject* item = cursor.take();
        if (PyFloat_CheckExact(item)) {
            result = static_cast<T>(PyFloat_AS_DOUBLE(item));
        } else if (PyInt_CheckExact(item)) {
            result = static_cast<T>(PyInt_AS_LONG(item));
        } else {
            return parseArgument(item, sizeof(T) == sizeof(double) ? "d" : "f", &result);
        }
        return true;
    }
};

/// Signed numbers must fit; of unsigned ones the low bits count.
template <std::integral T>
struct Argument<T> : SingleArgument<T> {
    static_assert(sizeof(T) != 2, "The interpreter has its own rules for 16 bits; take an int");
    static constexpr const char* format = std::is_signed_v<T> ? (sizeof(T) == 4 ? "i" : "l")
                                                              : (sizeof(T) == 1   ? "B"
                                                                 : sizeof(T) == 4 ? "I"
                                                                                  : "k");

    static bool read(ArgumentCursor& cursor, T& result) {
        PyObject* item = cursor.take();
        if (!PyInt_CheckExact(item)) return parseArgument(item, format, &result);
        const long value = PyInt_AS_LONG(item);
        result = static_cast<T>(value);
        return std::is_unsigned_v<T> || result == value || parseArgument(item, format, &result);
    }
};

template <>
struct Argument<bool> : SingleArgument<bool> {
    static bool read(ArgumentCursor& cursor, bool& result) {
        uint8_t value = 0;
        if (!Argument<uint8_t>::read(cursor, value)) return false;
        result = value != 0;
        return true;
    }
};

template <typename T>
requires std::is_enum_v<T>
struct Argument<T> : SingleArgument<T> {
    static bool read(ArgumentCursor& cursor, T& result) {
        int value = 0;
        if (!Argument<int>::read(cursor, value)) return false;
        result = static_cast<T>(value);
        return true;
    }
};

template <>
struct Argument<const char*> : SingleArgument<const char*> {
    static bool read(ArgumentCursor& cursor, const char*& result) { return parseArgument(cursor.take(), "s", &result); }
};

/// A text, or None for null.
struct TextOrNone {
    const char* text = nullptr;
    operator const char*() const { return text; }
};
template <>
struct Argument<TextOrNone> : SingleArgument<TextOrNone> {
    static bool read(ArgumentCursor& cursor, TextOrNone& result) {
        return parseArgument(cursor.take(), "z", &result.text);
    }
};

template <>
struct Argument<std::string> : SingleArgument<std::string> {
    static bool read(ArgumentCursor& cursor, std::string& result) {
        const char* text;
        if (!Argument<const char*>::read(cursor, text)) return false;
        result = text;
        return true;
    }
};

/// Any bytes, also zeros. They live as long as the argument does.
template <>
struct Argument<std::string_view> : SingleArgument<std::string_view> {
    static bool read(ArgumentCursor& cursor, std::string_view& result) { return parseBytes(cursor.take(), result); }
};

/// Any object, borrowed.
template <>
struct Argument<PyObject*> : SingleArgument<PyObject*> {
    static bool read(ArgumentCursor& cursor, PyObject*& result) {
        result = cursor.take();
        return true;
    }
};

/// None clears a callback. What can't be called leaves all as it was: the call logs that and answers None.
template <>
struct Argument<ScriptCallback> : SingleArgument<ScriptCallback> {
    static bool read(ArgumentCursor& cursor, ScriptCallback& result) {
        PyObject* item = cursor.take();
        if (item != Py_None && !PyCallable_Check(item)) return refuseCallback(cursor);
        result = ScriptCallback(item);
        return true;
    }
};

/// An engine object; null for None and for a wrapper whose object is gone.
template <typename T>
requires std::derived_from<T, Ref>
struct Argument<T*> : SingleArgument<T*> {
    static bool read(ArgumentCursor& cursor, T*& result) {
        PyObject* item = cursor.take();
        Ref* object = nullptr;
        const bool isWrapper = readObject(item, object);
        result = dynamic_cast<T*>(object);
        if (isWrapper && (result || !object)) return true;
        return refuseForeignObject(item, scriptTypeOf<std::remove_const_t<T>>);
    }
};

/// An engine object that must be there: None and a wrapper whose object is gone end the call with an error.
template <typename T>
requires std::derived_from<T, Ref>
struct Argument<T&> {
    using Storage = T*;
    static constexpr int items = 1;
    static constexpr int required = 1;
    static T& pass(T* object) { return *object; }
    static bool read(ArgumentCursor& cursor, T*& result) {
        return Argument<T*>::read(cursor, result) && (result || refuseMissingObject());
    }
};

/// A list of engine objects, with null for each that is gone; or any sequence of numbers.
template <typename T>
struct Argument<std::vector<T>> : SingleArgument<std::vector<T>> {
    static bool read(ArgumentCursor& cursor, std::vector<T>& result) {
        const PyOwned sequence = openSequence(cursor.take(), std::is_pointer_v<T>);
        if (!sequence) return false;
        PyObject* const* items = PySequence_Fast_ITEMS(sequence.get());
        ArgumentCursor inner{items, items + PySequence_Fast_GET_SIZE(sequence.get()), cursor.signature};
        while (inner.next != inner.end) {
            if (!Argument<T>::read(inner, result.emplace_back())) return refuseItem();
        }
        return true;
    }
};

/// Points, sizes, colours: scripts give their numbers one by one.
template <typename T>
requires HasParts<T>
struct Argument<T> {
    using Parts = ScriptValueParts<T>;
    using Storage = T;
    static constexpr int items = Parts::count;
    static constexpr int required = Parts::count;
    static T& pass(T& value) { return value; }
    static bool read(ArgumentCursor& cursor, T& result) {
        std::array<typename Parts::Part, Parts::count> parts;
        for (auto& part : parts) {
            if (!Argument<typename Parts::Part>::read(cursor, part)) return false;
        }
        result = Parts::join(parts);
        return true;
    }
};

/// A value whose numbers come as one tuple.
template <HasParts T>
struct Grouped {
    T value;
    operator const T&() const { return value; }
};
template <typename T>
struct Argument<Grouped<T>> : SingleArgument<Grouped<T>> {
    static bool read(ArgumentCursor& cursor, Grouped<T>& result) {
        const PyOwned numbers = openSequence(cursor.take(), false, ScriptValueParts<T>::count);
        if (!numbers) return false;
        PyObject* const* items = PySequence_Fast_ITEMS(numbers.get());
        ArgumentCursor inner{items, items + ScriptValueParts<T>::count, cursor.signature};
        return Argument<T>::read(inner, result.value) || refuseItem();
    }
};

template <typename T, auto Default>
struct Argument<Opt<T, Default>> : SingleArgument<Opt<T, Default>> {
    static constexpr int required = 0;
    static bool read(ArgumentCursor& cursor, Opt<T, Default>& result) {
        if (cursor.next == cursor.end) return true;
        if (*cursor.next) return Argument<T>::read(cursor, result.value);
        ++cursor.next;
        return true;
    }
};

/// For functions that must know whether the argument was given.
template <typename T>
struct Argument<std::optional<T>> : SingleArgument<std::optional<T>> {
    static constexpr int required = 0;
    static bool read(ArgumentCursor& cursor, std::optional<T>& result) {
        if (cursor.next == cursor.end) return true;
        if (*cursor.next) return Argument<T>::read(cursor, result.emplace());
        ++cursor.next;
        return true;
    }
};

template <>
struct Argument<AnyArguments> : SingleArgument<AnyArguments> {
    static constexpr int items = 0;
    static constexpr int required = 0;
    static bool read(ArgumentCursor&, AnyArguments&) { return true; }
};

}  // namespace engine

#pragma once

#include <algorithm>
#include <cstdint>
#include <span>

#include "particle3d/script/PSAbstractNode.h"
#include "particle3d/script/PSWords.h"

namespace engine {

class PSDynamicAttribute;
class Quaternion;
class Vec2;
class Vec3;
class Vec4;

// One word of a script. False leaves the result as it is. A number may be followed by anything.

/// Only finite ones.
bool readWord(const std::string& word, float& result);
bool readWord(const std::string& word, uint32_t& result);
/// The low bits.
bool readWord(const std::string& word, uint16_t& result);
/// All but "true" is false.
bool readWord(const std::string& word, bool& result);
bool readWord(const std::string& word, std::string& result);

template <typename Enum>
requires std::is_enum_v<Enum>
bool readWord(const std::string& word, Enum& result) {
    const PSWords words = wordsOf(result);
    const auto found = std::find(words.begin(), words.end(), word);
    if (word.empty() || found == words.end()) return false;
    result = static_cast<Enum>(found - words.begin());
    return true;
}

/// As many of the first values as there are results.
bool readReals(const PSValues& values, std::span<float> results);
/// The same, with 0 for each that is missing or no number.
void readRealsOrZeros(const PSValues& values, std::span<float> results);

// What an author is told when a word isn't as it should be, even if something could be made of it.

/// The whole word is a number.
bool isNumber(const std::string& word);
inline std::string wantedFor(float) {
    return "a number";
}
inline std::string wantedFor(uint32_t) {
    return "a whole number";
}
inline std::string wantedFor(uint16_t) {
    return wantedFor(uint32_t{});
}
inline std::string wantedFor(bool) {
    return "true or false";
}
inline std::string wantedFor(const std::string&) {
    return "one word";
}
template <typename Enum>
requires std::is_enum_v<Enum> std::string wantedFor(Enum value) {
    std::string list;
    for (const std::string_view word : wordsOf(value)) {
        if (!word.empty()) list.append(list.empty() ? "" : ", ").append(word);
    }
    return list;
}

// What follows a keyword: exactly as many values as the result takes. False leaves the result as it is.

template <typename Value>
bool readValue(const PSAbstractNode& node, Value& result) requires requires {
    readWord(node.keyword, result);
}
{
    const bool isOne = node.type == PSAbstractNode::PROPERTY && node.values.size() == 1;
    const bool isRead = isOne && readWord(node.values[0], result);
    bool isClean = isRead;
    if constexpr (std::is_same_v<Value, bool>) {
        isClean = isRead && (result || node.values[0] == "false");
    } else if constexpr (std::is_arithmetic_v<Value>) {
        isClean = isRead && isNumber(node.values[0]);
    }
    if (!isClean) node.refuse(wantedFor(result));
    return isRead;
}
bool readValue(const PSAbstractNode& node, Vec2& result);
bool readValue(const PSAbstractNode& node, Vec3& result);
bool readValue(const PSAbstractNode& node, Vec4& result);
/// Scripts write w first.
bool readValue(const PSAbstractNode& node, Quaternion& result);
/// One or more.
bool readValue(const PSAbstractNode& node, PSValues& result);
/// A number, or a block whose name says what kind of attribute it describes.
bool readValue(const PSAbstractNode& node, PSDynamicAttribute& result);

/// For a setting that counts only once a script has made it.
template <typename Value>
bool readValue(const PSAbstractNode& node, std::optional<Value>& result) {
    Value value = result.value_or(Value{});
    if (!readValue(node, value)) return false;
    result = std::move(value);
    return true;
}

}  // namespace engine

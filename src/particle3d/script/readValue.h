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

// What follows a keyword: exactly as many values as the result takes. False leaves the result as it is.

template <typename Value>
bool readValue(const PSAbstractNode& node, Value& result) requires requires {
    readWord(node.keyword, result);
}
{ return node.type == PSAbstractNode::PROPERTY && node.values.size() == 1 && readWord(node.values[0], result); }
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

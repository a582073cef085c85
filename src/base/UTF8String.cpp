#include "base/UTF8String.h"

#include <algorithm>
#include <numeric>

#include "base/gbk.h"

namespace engine {

static size_t sequenceLength(uint8_t lead) {
    if (lead < 0x80) return 1;
    if (lead < 0xC0) return 0;
    if (lead < 0xE0) return 2;
    return lead < 0xF0 ? 3 : 4;
}

/// The character at the start of the text; empty when the text doesn't begin with one.
static std::string_view firstCharacter(std::string_view text) {
    const size_t length = sequenceLength(static_cast<uint8_t>(text.front()));
    if (length > text.size()) return {};
    const std::string_view character = text.substr(0, length);
    const bool whole = std::all_of(character.begin() + std::min<size_t>(length, 1), character.end(),
                                   [](char byte) { return (byte & 0xC0) == 0x80; });
    return whole ? character : std::string_view();
}

static const std::string_view joiner = "\u200D";

static bool isModifier(std::string_view character) {
    return character == joiner || character == "\uFE0E" || character == "\uFE0F" ||
           (character >= "\U0001F3FB" && character <= "\U0001F3FF");
}

size_t UTF8String::split(std::string_view text, Characters& characters, int splitMode) {
    characters.clear();
    size_t firstOffset = 0;
    bool joinNext = false;
    for (size_t at = 0; at < text.size();) {
        const std::string_view character = firstCharacter(text.substr(at));
        if (character.empty()) break;
        at += character.size();

        const bool modifier = splitMode == JoinModifiers && isModifier(character);
        if (characters.empty()) {
            if (modifier) firstOffset = at;
            if (!modifier) characters.emplace_back(character);
        } else if (modifier || joinNext) {
            characters.back() += character;
        } else {
            characters.emplace_back(character);
        }
        joinNext = modifier && character == joiner && !characters.empty();
    }
    return firstOffset;
}

const UTF8String::Characters& UTF8String::getCharList() const {
    if (_characters.empty() && !_text.empty()) _firstOffset = split(_text, _characters, _splitMode);
    return _characters;
}

void UTF8String::setString(const char* text) {
    if (!text || _text == text) return;
    _text = text;
    _characters.clear();
}

const std::string& UTF8String::getCharAt(unsigned index) const {
    static const std::string none;
    const Characters& characters = getCharList();
    return characters.empty() ? none : characters[std::min<size_t>(index, characters.size() - 1)];
}

size_t UTF8String::offsetOf(size_t index) const {
    const Characters& characters = getCharList();
    return std::accumulate(characters.begin(), characters.begin() + index, _firstOffset,
                           [](size_t offset, const std::string& character) { return offset + character.size(); });
}

std::string UTF8String::getSubString(int start, int end) const {
    const int count = static_cast<int>(getLength());
    if (start < 0) start = std::max(start + count, 0);
    if (end < 0) end += count;
    end = std::min(end, count);
    if (start >= end) return {};
    const size_t offset = offsetOf(start);
    return _text.substr(offset, offsetOf(end) - offset);
}

// Edits change the text in place, so that an ill-formed rest that has no characters survives them.

void UTF8String::insertString(std::string_view text, unsigned index) {
    Characters inserted;
    split(text, inserted, JoinModifiers);
    const size_t position = std::min<size_t>(index, getLength());
    _text.insert(offsetOf(position), std::accumulate(inserted.begin(), inserted.end(), std::string()));
    _characters.insert(_characters.begin() + position, inserted.begin(), inserted.end());
}

void UTF8String::deleteChars(unsigned start, unsigned count) {
    const size_t length = getLength();
    if (start >= length) return;
    const size_t end = start + std::min<size_t>(count, length - start);
    const size_t offset = offsetOf(start);
    _text.erase(offset, offsetOf(end) - offset);
    _characters.erase(_characters.begin() + start, _characters.begin() + end);
}

std::string UTF8String::toGBK() const {
    return UTF8ToGBK(_text);
}

bool UTF8String::hasChineseChar(bool flag) const {
    return engine::hasChineseChar(toGBK(), flag);
}

}  // namespace engine

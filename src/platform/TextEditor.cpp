#include "platform/TextEditor.h"

#include <algorithm>
#include <numeric>

#include "base/UTF8String.h"
#include "base/unicode.h"

namespace engine {

std::string TextEditor::cleaned(const std::string& text) const {
    std::string result;
    const char* const end = text.data() + text.size();
    for (const char* at = text.data(); at < end;) {
        if (!isLegalUtf8Sequence(at, end)) {
            ++at;
            continue;
        }
        const size_t length = utf8SequenceLength(*at);
        const auto lead = static_cast<unsigned char>(*at);
        const bool isBreak = lead == '\n' || (lead == '\r' && (at + 1 == end || at[1] != '\n'));
        if (isBreak) {
            result += _multiline ? '\n' : ' ';
        } else if (lead == '\t' || (lead >= ' ' && lead != 0x7F)) {
            result.append(at, length);
        }
        at += length;
    }
    return result;
}

std::string TextEditor::join(size_t begin, size_t end) const {
    return std::accumulate(_characters.begin() + begin, _characters.begin() + end, std::string());
}

void TextEditor::setString(const std::string& text) {
    _characters.clear();
    _anchor = _caret = 0;
    insert(text);
}

TextEditor::Range TextEditor::getSelection() const {
    const auto [begin, end] = std::minmax(_anchor, _caret);
    return {begin, end - begin};
}

std::string TextEditor::getSelectedText() const {
    const Range selection = getSelection();
    return join(selection.location, selection.location + selection.length);
}

void TextEditor::select(size_t anchor, size_t caret) {
    _anchor = std::min(anchor, getLength());
    _caret = std::min(caret, getLength());
}

bool TextEditor::isBlank(size_t index) const {
    std::u16string units;
    return StringUtils::UTF8ToUTF16(_characters[index], units) && StringUtils::isUnicodeSpace(units[0]);
}

size_t TextEditor::stepFrom(size_t position, Direction direction, Step step) const {
    const bool back = direction == Direction::Back;
    const auto atEnd = [&] { return position == (back ? 0 : getLength()); };
    const auto isNextBlank = [&] { return isBlank(back ? position - 1 : position); };
    const auto advance = [&] { position += back ? -1 : 1; };
    if (step == Step::Character) {
        if (!atEnd()) advance();
        return position;
    }
    while (!atEnd() && isNextBlank()) advance();
    while (!atEnd() && !isNextBlank()) advance();
    return position;
}

void TextEditor::move(Direction direction, Step step, bool extend) {
    const Range selection = getSelection();
    if (selection.length > 0 && !extend && step == Step::Character) {
        return moveTo(selection.location + (direction == Direction::Back ? 0 : selection.length), false);
    }
    moveTo(stepFrom(_caret, direction, step), extend);
}

void TextEditor::selectWord(size_t position) {
    size_t begin = std::min(position, getLength());
    size_t end = begin;
    while (begin > 0 && !isBlank(begin - 1)) --begin;
    while (end < getLength() && !isBlank(end)) ++end;
    select(begin, end);
}

void TextEditor::insert(const std::string& text) {
    const Range selection = getSelection();
    const std::string before = join(0, selection.location) + cleaned(text);
    const std::string after = join(selection.location + selection.length, getLength());
    // Split anew: a modifier may come by itself, and joins the character before it.
    UTF8String::split(before, _characters, UTF8String::JoinModifiers);
    _anchor = _caret = _characters.size();
    UTF8String::split(before + after, _characters, UTF8String::JoinModifiers);
    select(_anchor, _caret);
}

bool TextEditor::erase(Direction direction, Step step) {
    if (getSelection().length == 0) moveTo(stepFrom(_caret, direction, step), true);
    if (getSelection().length == 0) return false;
    insert("");
    return true;
}

void TextEditor::limitTo(size_t units) {
    size_t count = 0;
    for (size_t used = 0; count < getLength(); ++count) {
        for (const char byte : _characters[count]) {
            // Each lead byte is a unit, that of a character above U+FFFF two.
            if ((byte & 0xC0) != 0x80) used += (byte & 0xF8) == 0xF0 ? 2 : 1;
        }
        if (used > units) break;
    }
    _characters.resize(count);
    select(_anchor, _caret);
}

size_t TextEditor::getOffset(size_t position) const {
    return join(0, std::min(position, getLength())).size();
}

size_t TextEditor::getPosition(size_t offset) const {
    size_t position = 0;
    for (size_t at = 0; position < getLength() && at < offset; ++position) at += _characters[position].size();
    return position;
}

}  // namespace engine

#include "animation/reading/AnimText.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <utility>

#include "base/log.h"

namespace engine::extension {

static std::string_view afterFirstSpace(std::string_view text) {
    const size_t space = text.find(' ');
    return space == text.npos ? std::string_view() : text.substr(space + 1);
}

std::string_view Words::word(size_t index) const {
    std::string_view rest = _text;
    for (; index > 0; --index) rest = afterFirstSpace(rest);
    return rest.substr(0, rest.find(' '));
}

std::vector<std::string> Words::all() const {
    std::vector<std::string> words;
    for (std::string_view rest = _text; !rest.empty(); rest = afterFirstSpace(rest)) {
        words.emplace_back(rest.substr(0, rest.find(' ')));
    }
    return words;
}

template <typename Number>
static Number leadingNumber(std::string_view word) {
    word.remove_prefix(std::min(word.find_first_not_of("\t\r\v\f"), word.size()));
    if (word.starts_with('+')) word.remove_prefix(1);
    Number number = 0;
    std::from_chars(word.data(), word.data() + word.size(), number);
    return number;
}

int Words::integer(size_t index) const {
    return static_cast<int>(leadingNumber<int64_t>(word(index)));
}

float Words::real(size_t index) const {
    const auto number = leadingNumber<float>(word(index));
    return std::isfinite(number) ? number : 0;
}

static size_t lineEndLength(std::string_view text, size_t end) {
    return text.substr(end).starts_with("\r\n") ? 2 : 1;
}

static size_t countLines(std::string_view text) {
    size_t lines = 0;
    for (size_t end = 0; (end = text.find_first_of("\r\n", end)) != text.npos; end += lineEndLength(text, end)) ++lines;
    return lines;
}

AnimText::AnimText(std::string_view text, size_t position, std::string name)
    : _rest(text.substr(std::min(position, text.size()))),
      _name(std::move(name)),
      _linesRead(countLines(text.substr(0, position))) {
    findLine();
}

void AnimText::findLine() {
    const size_t end = _rest.find_first_of("\r\n");
    _length = end == _rest.npos ? 0 : end + lineEndLength(_rest, end);
    _indent = _length == 0 ? 0 : _rest.find_first_not_of('\t');
    _line = _length == 0 ? std::string_view() : _rest.substr(_indent, end - _indent);
    if (!_line.starts_with(' ')) return;
    report(_linesRead + 1, "spaces stand before the text, and only tabs indent a line");
    _isBroken = true;
}

std::string_view AnimText::readLine() {
    const std::string_view line = _line;
    if (_length == 0) {
        _ranOut = true;
        return line;
    }
    ++_linesRead;
    _rest.remove_prefix(_length);
    findLine();
    return line;
}

Words AnimText::readValue() {
    return Words(afterFirstSpace(readLine()));
}

void AnimText::report(size_t line, const std::string& slip) {
    if (_name.empty() || _isBroken || std::exchange(_lastReported, line) == line) return;
    logError("CAnimSet: %s, line %zu: %s", _name.c_str(), line, slip.c_str());
}

void AnimText::reportBreak(const std::string& slip) {
    report(_linesRead, slip);
    _isBroken = true;
}

}  // namespace engine::extension

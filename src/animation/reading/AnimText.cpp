#include "animation/reading/AnimText.h"

#include <algorithm>
#include <charconv>
#include <cmath>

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

AnimText::AnimText(std::string_view text, size_t position) : _rest(text.substr(std::min(position, text.size()))) {
    findLine();
}

void AnimText::findLine() {
    const size_t end = _rest.find('\n');
    _length = end == _rest.npos ? 0 : end + 1;
    _indent = _length == 0 ? 0 : _rest.find_first_not_of('\t');
    _line = _length == 0 ? std::string_view() : _rest.substr(_indent, end - _indent);
}

std::string_view AnimText::readLine() {
    const std::string_view line = _line;
    if (_length == 0) _ranOut = true;
    _rest.remove_prefix(_length);
    findLine();
    return line;
}

Words AnimText::readValue() {
    return Words(afterFirstSpace(readLine()));
}

}  // namespace engine::extension

#include "effect/files/CGetInfo.h"

#include <algorithm>
#include <cfloat>
#include <charconv>
#include <climits>
#include <cmath>

#include "effect/files/GetKeywordHash.h"

namespace engine {

static constexpr char blanks[] = " \t\n\v\f\r";

bool CGetInfo::atEnd() {
    return _text.find_first_not_of(blanks, _position) == _text.npos;
}

std::string_view CGetInfo::nextWord() {
    const size_t start = _text.find_first_not_of(blanks, _position);
    if (start == _text.npos) fail();
    if (_failed) return {};
    _position = std::min(_text.find_first_of(blanks, start), _text.size());
    return std::string_view(_text).substr(start, _position - start);
}

std::string CGetInfo::word() {
    return std::string(nextWord());
}

uint32_t CGetInfo::keyword() {
    return GetKeywordHash(nextWord());
}

float CGetInfo::number() {
    std::string_view digits = nextWord();
    if (digits.starts_with('+')) digits.remove_prefix(1);
    double value = 0;
    const auto [end, error] = std::from_chars(digits.begin(), digits.end(), value);
    if (error != std::errc() || end != digits.end() || !(std::abs(value) <= FLT_MAX)) fail();
    return _failed ? 0 : static_cast<float>(value);
}

int CGetInfo::integer() {
    return static_cast<int>(std::clamp<double>(number(), INT_MIN, INT_MAX));
}

std::string CGetInfo::line() {
    const size_t start = _text.find_first_not_of("\r\n", _position);
    if (start == _text.npos) fail();
    if (_failed) return {};
    _position = std::min(_text.find_first_of("\r\n", start), _text.size());
    return _text.substr(start, std::min<size_t>(_position - start, 255));
}

void CGetInfo::skipNumbers(int count) {
    for (int i = 0; i < count; ++i) number();
}

}  // namespace engine

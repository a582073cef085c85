#include "effect/files/CGetInfo.h"

#include <algorithm>
#include <cfloat>
#include <charconv>
#include <climits>
#include <cmath>

#include "base/log.h"
#include "effect/files/GetKeywordHash.h"

namespace engine {

static constexpr char blanks[] = " \t\n\v\f\r";

bool CGetInfo::atEnd() {
    return _text.find_first_not_of(blanks, _position) == _text.npos;
}

std::string_view CGetInfo::nextWord(const char* expected) {
    const size_t start = _text.find_first_not_of(blanks, _position);
    if (start == _text.npos) failAtEnd(expected);
    if (_failed) return {};
    _wordStart = start;
    _position = std::min(_text.find_first_of(blanks, start), _text.size());
    return lastWord();
}

std::string CGetInfo::word() {
    return std::string(nextWord("a word"));
}

uint32_t CGetInfo::keyword() {
    return GetKeywordHash(nextWord("a keyword"));
}

float CGetInfo::number(const char* expected) {
    std::string_view digits = nextWord(expected);
    if (digits.starts_with('+')) digits.remove_prefix(1);
    double value = 0;
    const auto [end, error] = std::from_chars(digits.begin(), digits.end(), value);
    if (error != std::errc() || end != digits.end() || !(std::abs(value) <= FLT_MAX)) fail(expected);
    return _failed ? 0 : static_cast<float>(value);
}

int CGetInfo::integer(const char* expected) {
    return static_cast<int>(std::clamp<double>(number(expected), INT_MIN, INT_MAX));
}

std::string CGetInfo::line() {
    const size_t start = _text.find_first_not_of("\r\n", _position);
    if (start == _text.npos) failAtEnd("a line");
    if (_failed) return {};
    _wordStart = start;
    _position = std::min(_text.find_first_of("\r\n", start), _text.size());
    return std::string(lastWord().substr(0, 255));
}

void CGetInfo::skipNumbers(int count) {
    for (int i = 0; i < count; ++i) number();
}

// --- What is wrong ---

void CGetInfo::fail(std::string_view expected) {
    complain(expected);
    _failed = true;
}

void CGetInfo::failAtEnd(std::string_view expected) {
    _endsEarly |= _complaint.empty();
    fail(expected);
}

void CGetInfo::complain(std::string_view expected) {
    if (!_complaint.empty()) return;
    const auto line = 1 + std::count(_text.begin(), _text.begin() + _wordStart, '\n');
    _complaint = "line " + std::to_string(line) + (_endsEarly ? ": the text ends after \"" : ": can't understand \"");
    _complaint.append(lastWord().substr(0, 100)).append("\". Expected: ").append(expected);
}

void CGetInfo::complainOfKeyword(std::span<const std::string_view> known) {
    const auto stemOf = [](std::string_view keyword) { return keyword.substr(0, keyword.find('_')); };
    std::string list;
    for (const std::string_view keyword : known) {
        if (stemOf(keyword) == stemOf(lastWord())) return complain(keyword);
        if (!keyword.starts_with("unused")) list.append(list.empty() ? "" : ", ").append(keyword);
    }
    complain(list);
}

void CGetInfo::logComplaint(const std::string& file, bool mayEndEarly) const {
    if (_text.empty() || _complaint.empty() || (_endsEarly && mayEndEarly)) return;
    logError("%s, %s", file.c_str(), _complaint.c_str());
}

}  // namespace engine

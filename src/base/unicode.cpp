#include "base/unicode.h"

#include <algorithm>
#include <cstring>
#include <iterator>

namespace engine {

static constexpr char32_t replacement = 0xFFFD;
static constexpr char32_t lastCodePoint = 0x10FFFF;

static bool isSurrogate(char32_t value) {
    return value >= 0xD800 && value <= 0xDFFF;
}
static bool isHighSurrogate(char32_t value) {
    return value >= 0xD800 && value <= 0xDBFF;
}
static bool isLowSurrogate(char32_t value) {
    return value >= 0xDC00 && value <= 0xDFFF;
}
static bool isContinuation(uint8_t byte) {
    return (byte & 0xC0) == 0x80;
}

// Each read advances the source past one character, each write advances the target past what it wrote.

static ConversionResult read(const char*& source, const char* end, ConversionMode, char32_t& codePoint) {
    const size_t length = utf8SequenceLength(*source);
    if (length > static_cast<size_t>(end - source)) return ConversionResult::SourceExhausted;
    if (!isLegalUtf8Char(source, length)) return ConversionResult::SourceIllegal;
    const auto lead = static_cast<uint8_t>(*source++);
    codePoint = length == 1 ? lead : lead & (0x7F >> length);
    for (size_t i = 1; i < length; ++i) codePoint = codePoint << 6 | (*source++ & 0x3F);
    return ConversionResult::Done;
}

static ConversionResult read(const char16_t*& source, const char16_t* end, ConversionMode mode, char32_t& codePoint) {
    codePoint = *source;
    if (isHighSurrogate(codePoint)) {
        if (end - source < 2) return ConversionResult::SourceExhausted;
        if (isLowSurrogate(source[1])) {
            codePoint = 0x10000 + ((codePoint - 0xD800) << 10) + (source[1] - 0xDC00);
            source += 2;
            return ConversionResult::Done;
        }
    }
    if (isSurrogate(codePoint) && mode == ConversionMode::Strict) return ConversionResult::SourceIllegal;
    ++source;
    return ConversionResult::Done;
}

static bool write(char32_t codePoint, char*& target, const char* end) {
    char bytes[6];
    const int length = encodeUTF8(static_cast<int32_t>(codePoint), bytes);
    if (end - target < length) return false;
    target = std::copy_n(bytes, length, target);
    return true;
}

static bool write(char32_t codePoint, char16_t*& target, const char16_t* end) {
    if (end - target < (codePoint > 0xFFFF ? 2 : 1)) return false;
    if (codePoint > 0xFFFF) {
        *target++ = static_cast<char16_t>(0xD800 + ((codePoint - 0x10000) >> 10));
        codePoint = 0xDC00 + ((codePoint - 0x10000) & 0x3FF);
    }
    *target++ = static_cast<char16_t>(codePoint);
    return true;
}

static bool write(char32_t codePoint, char32_t*& target, const char32_t* end) {
    if (target == end) return false;
    *target++ = codePoint;
    return true;
}

template <typename Source, typename Target>
static ConversionResult convert(const Source*& source, const Source* sourceEnd, Target*& target, Target* targetEnd,
                                ConversionMode mode) {
    while (source < sourceEnd) {
        const Source* next = source;
        char32_t codePoint = 0;
        const ConversionResult result = read(next, sourceEnd, mode, codePoint);
        if (result != ConversionResult::Done) return result;
        if (!write(codePoint, target, targetEnd)) return ConversionResult::TargetExhausted;
        source = next;
    }
    return ConversionResult::Done;
}

ConversionResult utf8ToUtf16(const char*& source, const char* sourceEnd, char16_t*& target, char16_t* targetEnd,
                             ConversionMode mode) {
    return convert(source, sourceEnd, target, targetEnd, mode);
}

ConversionResult utf8ToUtf32(const char*& source, const char* sourceEnd, char32_t*& target, char32_t* targetEnd,
                             ConversionMode mode) {
    return convert(source, sourceEnd, target, targetEnd, mode);
}

ConversionResult utf16ToUtf8(const char16_t*& source, const char16_t* sourceEnd, char*& target, char* targetEnd,
                             ConversionMode mode) {
    return convert(source, sourceEnd, target, targetEnd, mode);
}

ConversionResult utf16ToUtf32(const char16_t*& source, const char16_t* sourceEnd, char32_t*& target,
                              char32_t* targetEnd, ConversionMode mode) {
    return convert(source, sourceEnd, target, targetEnd, mode);
}

// Values above the last code point don't stop a conversion from UTF-32: it goes on and reports them at the end.

ConversionResult utf32ToUtf8(const char32_t*& source, const char32_t* sourceEnd, char*& target, char* targetEnd,
                             ConversionMode mode) {
    ConversionResult result = ConversionResult::Done;
    for (; source < sourceEnd; ++source) {
        if (isSurrogate(*source) && mode == ConversionMode::Strict) return ConversionResult::SourceIllegal;
        const bool tooLarge = *source > lastCodePoint;
        if (!write(tooLarge ? replacement : *source, target, targetEnd)) return ConversionResult::TargetExhausted;
        if (tooLarge) result = ConversionResult::SourceIllegal;
    }
    return result;
}

ConversionResult utf32ToUtf16(const char32_t*& source, const char32_t* sourceEnd, char16_t*& target,
                              char16_t* targetEnd, ConversionMode mode) {
    const bool strict = mode == ConversionMode::Strict;
    ConversionResult result = ConversionResult::Done;
    for (; source < sourceEnd; ++source) {
        const bool tooLarge = *source > lastCodePoint;
        if (isSurrogate(*source) && strict) return ConversionResult::SourceIllegal;
        if (tooLarge && strict) {
            result = ConversionResult::SourceIllegal;
            continue;
        }
        const char32_t codePoint = tooLarge || isSurrogate(*source) ? replacement : *source;
        if (!write(codePoint, target, targetEnd)) return ConversionResult::TargetExhausted;
    }
    return result;
}

size_t utf8SequenceLength(char lead) {
    const auto byte = static_cast<uint8_t>(lead);
    if (byte < 0xC0) return 1;
    if (byte < 0xE0) return 2;
    if (byte < 0xF0) return 3;
    if (byte < 0xF8) return 4;
    return byte < 0xFC ? 5 : 6;
}

bool isLegalUtf8Char(const char* bytes, size_t length) {
    const auto byte = [bytes](size_t index) { return static_cast<uint8_t>(bytes[index]); };
    const uint8_t lead = byte(0);
    if (length == 1) return lead < 0x80;
    if (length < 1 || length > 4 || lead < 0xC2 || lead > 0xF4) return false;
    for (size_t i = 1; i < length; ++i) {
        if (!isContinuation(byte(i))) return false;
    }
    // No overlong forms, no surrogates, nothing above the last code point.
    switch (lead) {
        case 0xE0:
            return byte(1) >= 0xA0;
        case 0xED:
            return byte(1) <= 0x9F;
        case 0xF0:
            return byte(1) >= 0x90;
        case 0xF4:
            return byte(1) <= 0x8F;
        default:
            return true;
    }
}

bool isLegalUtf8Sequence(const char* bytes, const char* end) {
    if (bytes >= end) return false;
    const size_t length = utf8SequenceLength(*bytes);
    return length <= static_cast<size_t>(end - bytes) && isLegalUtf8Char(bytes, length);
}

size_t utf8StringLength(std::string_view text) {
    const char* cursor = text.data();
    const char* const end = cursor + text.size();
    size_t count = 0;
    for (; cursor < end; cursor += utf8SequenceLength(*cursor), ++count) {
        if (!isLegalUtf8Sequence(cursor, end)) return 0;
    }
    return count;
}

bool isLegalUtf8String(const char*& cursor, const char* end) {
    while (cursor < end && isLegalUtf8Sequence(cursor, end)) cursor += utf8SequenceLength(*cursor);
    return cursor == end;
}

template <typename Unit>
static bool writeUnits(std::string_view text, char*& output) {
    const char* source = text.data();
    auto* target = reinterpret_cast<Unit*>(output);
    const auto result = convert(source, source + text.size(), target, target + text.size(), ConversionMode::Strict);
    if (result != ConversionResult::Done) return false;
    output = reinterpret_cast<char*>(target);
    return true;
}

bool utf8ToWide(int width, std::string_view text, char*& output) {
    if (width == 2) return writeUnits<char16_t>(text, output);
    if (width == 4) return writeUnits<char32_t>(text, output);
    if (width != 1) return true;
    const char* cursor = text.data();
    if (!isLegalUtf8String(cursor, cursor + text.size())) return false;
    output = std::copy(text.begin(), text.end(), output);
    return true;
}

bool codePointToUtf8(char32_t codePoint, char*& output) {
    const char32_t* source = &codePoint;
    return utf32ToUtf8(source, source + 1, output, output + 4, ConversionMode::Strict) == ConversionResult::Done;
}

bool hasUtf16ByteOrderMark(std::string_view bytes) {
    const std::string_view mark = bytes.substr(0, 2);
    return mark == "\xFF\xFE" || mark == "\xFE\xFF";
}

bool utf16ToUtf8String(std::u16string_view text, std::string& output) {
    if (text.empty()) return true;
    std::u16string swapped;
    if (text.front() == 0xFFFE) {
        for (const char16_t unit : text) swapped += static_cast<char16_t>(unit << 8 | unit >> 8);
        text = swapped;
    }
    if (text.front() == 0xFEFF) text.remove_prefix(1);

    output.resize(text.size() * 4 + 1);
    const char16_t* source = text.data();
    char* target = output.data();
    const auto result =
        utf16ToUtf8(source, source + text.size(), target, target + output.size(), ConversionMode::Strict);
    const bool done = result == ConversionResult::Done;
    output.resize(done ? target - output.data() : 0);
    return done;
}

int encodeUTF8(int32_t codePoint, char* output) {
    if (codePoint < 0) return 0;
    if (codePoint < 0x80) {
        *output = static_cast<char>(codePoint);
        return 1;
    }
    // A sequence of n bytes holds 5 n + 1 bits.
    int length = 2;
    while (length < 6 && codePoint >> (5 * length + 1)) ++length;
    for (int i = length - 1; i > 0; --i, codePoint >>= 6) output[i] = static_cast<char>(0x80 | (codePoint & 0x3F));
    output[0] = static_cast<char>(0xFF00 >> length | codePoint);
    return length;
}

int decodeUTF8(const char* bytes, int length, char* output) {
    std::memset(output, 0, 4);
    if (length < 1 || length > 6) return 0;
    uint32_t value = static_cast<uint8_t>(bytes[0]);
    if (length > 1) value &= 0x7F >> length;
    for (int i = 1; i < length; ++i) {
        if (!isContinuation(bytes[i])) return 0;
        value = value << 6 | (bytes[i] & 0x3F);
    }
    for (int i = 0; i < 4; ++i) output[i] = static_cast<char>(value >> (8 * i));
    return length;
}

namespace StringUtils {

struct UnitRange {
    char16_t first, last;
};

template <size_t count>
static bool isInside(const UnitRange (&ranges)[count], char16_t unit) {
    return std::any_of(std::begin(ranges), std::end(ranges),
                       [unit](const UnitRange& range) { return range.first <= unit && unit <= range.last; });
}

bool isUnicodeSpace(char16_t unit) {
    static constexpr UnitRange spaces[] = {
        {0x09, 0x0D},     {0x20, 0x20},     {0x85, 0x85},     {0xA0, 0xA0},     {0x1680, 0x1680},
        {0x2000, 0x200A}, {0x2028, 0x2029}, {0x202F, 0x202F}, {0x205F, 0x205F}, {0x3000, 0x3000},
    };
    return isInside(spaces, unit);
}

bool isCJKUnicode(char16_t unit) {
    static constexpr UnitRange scripts[] = {
        {0x4E00, 0x9FBF}, {0x2E80, 0x2FDF}, {0x2FF0, 0x30FF}, {0x3100, 0x31BF},
        {0xAC00, 0xD7AF}, {0xF900, 0xFAFF}, {0xFE30, 0xFE4F}, {0x31C0, 0x4DFF},
    };
    return isInside(scripts, unit);
}

void trimTrailingUnicodeSpaces(std::vector<char16_t>& text) {
    while (!text.empty() && isUnicodeSpace(text.back())) text.pop_back();
}

int indexOfLastOtherUnit(std::u16string_view text, char16_t unit) {
    const size_t index = text.find_last_not_of(unit);
    return index == text.npos ? -1 : static_cast<int>(index);
}

bool UTF8ToUTF16(const std::string& utf8, std::u16string& output) {
    std::u16string units(utf8.size(), u'\0');
    char* end = reinterpret_cast<char*>(units.data());
    if (!utf8ToWide(2, utf8, end)) return false;
    // What comes after a zero is no text: the callers hand zero-terminated texts on.
    output.assign(units.c_str());
    return true;
}

bool UTF16ToUTF8(const std::u16string& utf16, std::string& output) {
    if (utf16.empty()) output.clear();
    return utf16ToUtf8String(utf16, output);
}

std::vector<char16_t> utf16StringToVector(const std::u16string& text) {
    return {text.begin(), text.end()};
}

size_t utf8CharacterCount(const std::string& utf8) {
    return utf8StringLength(utf8);
}

}  // namespace StringUtils

}  // namespace engine

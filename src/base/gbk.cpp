#include "base/gbk.h"

#include <algorithm>
#include <vector>

#include "base/gbkTable.h"
#include "base/log.h"
#include "base/unicode.h"

namespace engine {

static constexpr char16_t replacementUnit = 0xFFFD;

static bool bypass = false;

struct Escape {
    uint8_t gbkLead, utf8Lead;
    size_t length;
};
static constexpr Escape escapes[] = {{0x7F, 0xE2, 3}, {0x80, 0xE3, 3}, {0xFF, 0xF0, 4}};

size_t gbkEscapeLength(uint8_t lead) {
    for (const Escape& escape : escapes) {
        if (escape.gbkLead == lead) return escape.length;
    }
    return 0;
}

char16_t unicodeOfGBK(uint8_t lead, uint8_t second) {
    if (lead < 0x81 || lead == 0xFF || second < 0x40 || second == 0x7F || second == 0xFF) return 0;
    const std::u16string_view row = gbkRows[lead - 0x81];
    const size_t place = second - (second < 0x7F ? 0x40 : 0x41);
    return place < row.size() && row[place] != u' ' ? row[place] : 0;
}

uint16_t gbkOfUnicode(char16_t unit) {
    static const std::vector<uint16_t> codes = [] {
        std::vector<uint16_t> table(0x10000);
        for (unsigned code = 0x8140; code <= 0xFEFE; ++code) {
            if (const char16_t known = unicodeOfGBK(code >> 8, code & 0xFF)) table[known] = static_cast<uint16_t>(code);
        }
        return table;
    }();
    return codes[unit];
}

void setGBKBypass(bool on) {
    bypass = on;
}

int UTF8_to_GBK_buffer(const char* source, size_t length, char* output, size_t* outputLength) {
    if (!source || length == 0 || !output) return -1;
    const char* const end = source + length;
    char* target = output;
    while (source < end) {
        const auto lead = static_cast<uint8_t>(*source);
        if (lead < 0x80) {
            *target++ = *source++;
            continue;
        }
        // A stray continuation byte, or the lead of an overlong form.
        if (lead < 0xC2) {
            ++source;
            continue;
        }
        const size_t size = lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
        if (size > static_cast<size_t>(end - source)) break;

        uint16_t code = 0;
        if (size == 2) code = gbkOfUnicode((lead & 0x1F) << 6 | (source[1] & 0x3F));
        if (size == 3) code = gbkOfUnicode((lead & 0x0F) << 12 | (source[1] & 0x3F) << 6 | (source[2] & 0x3F));
        if (code) {
            *target++ = static_cast<char>(code >> 8);
            *target++ = static_cast<char>(code);
        } else {
            for (const Escape& escape : escapes) {
                if (escape.utf8Lead != lead) continue;
                *target++ = static_cast<char>(escape.gbkLead);
                target = std::copy(source + 1, source + size, target);
            }
        }
        source += size;
    }
    *target = '\0';
    if (outputLength) *outputLength = target - output;
    return 0;
}

int GBK_to_UTF8(const char* source, size_t length, char* output, size_t* outputLength) {
    if (!source || length == 0 || !output) return -1;
    const char* const begin = source;
    const char* const end = source + length;
    char* target = output;
    bool hasConverted = false;
    while (source < end) {
        const auto lead = static_cast<uint8_t>(*source);
        const size_t left = end - source;
        if (const size_t size = gbkEscapeLength(lead)) {
            if (size > left) {
                const std::string text(begin, length);
                logDebugError("GBK_to_UTF8: error GBK string!: errPos:%u in %s", static_cast<unsigned>(source - begin),
                              text.c_str());
                return -1;
            }
            const Escape* escape = std::find_if(std::begin(escapes), std::end(escapes),
                                                [lead](const Escape& one) { return one.gbkLead == lead; });
            char character[4] = {static_cast<char>(escape->utf8Lead)};
            std::copy(source + 1, source + size, character + 1);
            if (isLegalUtf8Char(character, size)) {
                target = std::copy(character, character + size, target);
                source += size;
                hasConverted = true;
            } else {
                target += encodeUTF8(replacementUnit, target);
                ++source;
            }
            continue;
        }
        if (lead < 0x80) {
            *target++ = *source++;
            hasConverted = true;
            continue;
        }
        if (left < 2) break;
        const char16_t unit = unicodeOfGBK(lead, source[1]);
        target += encodeUTF8(unit ? unit : replacementUnit, target);
        hasConverted = hasConverted || unit;
        source += 2;
    }
    if (!hasConverted) target = output;
    *target = '\0';
    if (outputLength) *outputLength = target - output;
    return 0;
}

std::string UTF8ToGBK(const std::string& text) {
    if (bypass || text.empty()) return text;
    std::string buffer(2 * text.size() + 1, '\0');
    size_t length = 0;
    UTF8_to_GBK_buffer(text.data(), text.size(), buffer.data(), &length);
    return length ? std::string(buffer.c_str()) : text;
}

std::string GBKToUTF8(const std::string& text) {
    if (text.empty()) return text;
    std::string buffer(3 * text.size() + 1, '\0');
    size_t length = 0;
    const bool whole = GBK_to_UTF8(text.data(), text.size(), buffer.data(), &length) == 0;
    return whole && length == 0 ? text : std::string(buffer.c_str());
}

std::string eitherToUTF8(const std::string& text) {
    const char* cursor = text.data();
    return isLegalUtf8String(cursor, cursor + text.size()) ? text : GBKToUTF8(text);
}

bool hasChineseChar(const std::string& text, bool) {
    for (size_t i = 0; i + 1 < text.size(); ++i) {
        const unsigned lead = static_cast<uint8_t>(text[i]);
        if (const size_t escape = gbkEscapeLength(static_cast<uint8_t>(lead))) {
            i += escape - 1;
            continue;
        }
        if (lead < 0x80) continue;
        const unsigned code = lead << 8 | static_cast<uint8_t>(text[++i]);
        if ((code >= 0x8140 && code <= 0xA0FE) || (code >= 0xAA40 && code <= 0xFEA0)) return true;
    }
    return false;
}

}  // namespace engine

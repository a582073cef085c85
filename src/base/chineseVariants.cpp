#include "base/chineseVariants.h"

#include <algorithm>
#include <map>
#include <vector>

#include "base/UTF8String.h"
#include "base/gbk.h"
#include "base/gbkTable.h"
#include "base/unicode.h"

namespace engine {

/// The GBK code to write for each code from 0x8000, 0 where the dictionary has none.
using GbkForms = uint16_t[0x8000];
static GbkForms traditionalForms;
static GbkForms simplifiedGbkForms;

/// The same for UTF-8 characters of three bytes, packed.
using Utf8Forms = std::map<uint32_t, uint32_t>;
static Utf8Forms traditionalUtf8Forms;
static Utf8Forms simplifiedUtf8Forms;

bool addTradToSimplPair(uint32_t traditional, uint32_t simplified, bool isUtf8) {
    if (isUtf8) {
        simplifiedUtf8Forms.emplace(traditional, simplified);
        traditionalUtf8Forms.emplace(simplified, traditional);
        return true;
    }
    const auto isGbk = [](uint32_t code) { return code >= 0x8000 && code <= 0xFFFF; };
    if (!isGbk(traditional) || !isGbk(simplified)) return false;
    simplifiedGbkForms[traditional - 0x8000] = static_cast<uint16_t>(simplified);
    traditionalForms[simplified - 0x8000] = static_cast<uint16_t>(traditional);
    return true;
}

static void convertUtf8(std::string& text, const Utf8Forms& forms) {
    if (forms.empty()) return;
    UTF8String::Characters characters;
    size_t at = UTF8String::split(text, characters, UTF8String::JoinModifiers);
    for (const std::string& character : characters) {
        if (character.size() == 3) {
            uint32_t key = 0;
            for (int i = 0; i < 3; ++i) key |= static_cast<uint32_t>(static_cast<uint8_t>(character[i])) << (8 * i);
            const auto form = forms.find(key);
            for (int i = 0; form != forms.end() && i < 3; ++i)
                text[at + i] = static_cast<char>(form->second >> (8 * i));
        }
        at += character.size();
    }
}

static char convertCase(char letter, int options) {
    if (options & LowerCase) return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter | 0x20) : letter;
    if (options & UpperCase) return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter & ~0x20) : letter;
    return letter;
}

/// The ASCII character of a full-width one, 0 when it has none.
static char asciiOfFullWidth(char16_t unit) {
    if (unit == 0x3000) return ' ';
    return unit >= 0xFF01 && unit <= 0xFF5E ? static_cast<char>(unit - 0xFF01 + '!') : 0;
}

/// The same for GBK, where the row of 0xA3 follows ASCII.
static char asciiOfFullWidthPair(uint8_t lead, uint8_t second) {
    if (lead == 0xA1 && second == 0xA1) return ' ';
    return lead == 0xA3 && second >= 0xA1 && second <= 0xFE ? static_cast<char>(second & 0x7F) : 0;
}

static bool isGB2312(uint8_t lead, uint8_t second) {
    return lead >= 0xA1 && lead <= 0xF7 && second > 0xA0;
}

/// Walks GBK text and gives each pair of bytes to `convertPair`, which adds what it becomes; the rest goes to `ascii`.
template <typename ConvertPair, typename ConvertAscii>
static void convertGbk(std::string& text, ConvertPair convertPair, ConvertAscii ascii) {
    std::string result;
    result.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const auto lead = static_cast<uint8_t>(text[at]);
        const size_t escape = gbkEscapeLength(lead);
        const size_t size = std::min(escape ? escape : lead < 0x80 ? 1 : 2, text.size() - at);
        if (escape || (lead >= 0x80 && size == 1)) {
            result.append(text, at, size);
        } else if (size == 1) {
            result += ascii(text[at]);
        } else {
            convertPair(result, at, lead, static_cast<uint8_t>(text[at + 1]));
        }
        at += size;
    }
    text = std::move(result);
}

static void appendForm(std::string& result, const GbkForms& forms, uint8_t lead, uint8_t second) {
    const unsigned code = lead << 8 | second;
    const unsigned form = forms[code - 0x8000] ? forms[code - 0x8000] : code;
    result += static_cast<char>(form >> 8);
    result += static_cast<char>(form);
}

void simplifiedToTraditional(std::string& text, bool isUtf8) {
    if (isUtf8) return convertUtf8(text, traditionalUtf8Forms);
    convertGbk(
        text,
        [](std::string& result, size_t, uint8_t lead, uint8_t second) {
            appendForm(result, traditionalForms, lead, second);
        },
        [](char letter) { return letter; });
}

int traditionalToSimplified(std::string& text, int options, bool isUtf8) {
    if (isUtf8) {
        convertUtf8(text, simplifiedUtf8Forms);
        return -1;
    }
    int unknown = -1;
    const auto convertPair = [&](std::string& result, size_t at, uint8_t lead, uint8_t second) {
        const char ascii = options & FullWidthToAscii ? asciiOfFullWidthPair(lead, second) : 0;
        if (ascii) {
            result += convertCase(ascii, options);
        } else if (options & Simplify) {
            const bool known = simplifiedGbkForms[(lead << 8 | second) - 0x8000] || isGB2312(lead, second);
            if (!known && unknown < 0) unknown = static_cast<int>(at);
            appendForm(result, simplifiedGbkForms, lead, second);
        } else {
            result += {static_cast<char>(lead), static_cast<char>(second)};
        }
    };
    convertGbk(text, convertPair, [options](char letter) { return convertCase(letter, options); });
    return unknown;
}

/// The built-in simplified forms of the characters that GB2312 lacks.
static char16_t simplifiedUnit(char16_t unit) {
    static const std::vector<char16_t> forms = [] {
        std::vector<char16_t> table(0x10000);
        for (size_t i = 0; i + 1 < simplifiedForms.size(); i += 2) {
            const uint16_t code = gbkOfUnicode(simplifiedForms[i]);
            if (!isGB2312(code >> 8, code & 0xFF)) table[simplifiedForms[i]] = simplifiedForms[i + 1];
        }
        return table;
    }();
    return forms[unit] ? forms[unit] : unit;
}

size_t normalizeChineseUTF8(std::string& text, int options) {
    std::string result;
    result.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const char* bytes = text.data() + at;
        const char* const end = text.data() + text.size();
        if ((*bytes & 0xF0) != 0xE0 || !isLegalUtf8Sequence(bytes, end)) {
            result += convertCase(*bytes, options);
            ++at;
            continue;
        }
        const auto unit = static_cast<char16_t>((bytes[0] & 0x0F) << 12 | (bytes[1] & 0x3F) << 6 | (bytes[2] & 0x3F));
        if (const char ascii = options & FullWidthToAscii ? asciiOfFullWidth(unit) : 0) {
            result += convertCase(ascii, options);
        } else {
            char character[4];
            result.append(character, encodeUTF8(options & Simplify ? simplifiedUnit(unit) : unit, character));
        }
        at += 3;
    }
    text = std::move(result);
    return text.size();
}

}  // namespace engine

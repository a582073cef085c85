#include "text/LabelLayout.h"

#include <algorithm>

#include "base/unicode.h"
#include "text/LetterDefinition.h"

namespace engine {

/// With the kerning to the letter behind it.
float LabelLayout::advanceOf(size_t letter) const {
    const int kerning = letter + 1 < _kernings.size() ? _kernings[letter + 1] : 0;
    const auto pixels = static_cast<float>(_definitions[letter]->xAdvance + kerning);
    return pixels * letterScale / contentScale + additionalKerning;
}

float LabelLayout::rightEdgeOf(size_t letter, float pen) const {
    const LetterDefinition& definition = *_definitions[letter];
    return pen + (definition.offsetX / contentScale + definition.width) * letterScale;
}

/// How many letters stay together: a word, or as much of it as a line holds.
size_t LabelLayout::tokenLength(size_t start) const {
    const auto standsAlone = [this](size_t i) {
        return _text[i] == '\n' || StringUtils::isUnicodeSpace(_text[i]) || StringUtils::isCJKUnicode(_text[i]);
    };
    if (breaksWords || maxLineWidth <= 0 || standsAlone(start)) return 1;
    float pen = 0;
    size_t i = start;
    for (; i < _text.size() && !standsAlone(i); ++i) {
        if (!_definitions[i]) continue;
        if (i > start && rightEdgeOf(i, pen) > maxLineWidth) break;
        pen += advanceOf(i);
    }
    return i - start;
}

void LabelLayout::endLine() {
    lineWidths.push_back(_pen);
    _pen = 0;
}

void LabelLayout::placeToken(size_t start, size_t length) {
    const auto fits = [&] {
        float pen = _pen;
        for (size_t i = start; i < start + length; ++i) {
            if (!_definitions[i]) continue;
            if (rightEdgeOf(i, pen) > maxLineWidth) return false;
            pen += advanceOf(i);
        }
        return true;
    };
    // A space may stick out: the word behind it begins the new line.
    const bool mayBreak = maxLineWidth > 0 && _pen > 0 && !_penStays && !StringUtils::isUnicodeSpace(_text[start]);
    if (mayBreak && !fits()) endLine();

    const float top = -static_cast<float>(lineWidths.size()) * (lineHeight * letterScale / contentScale + lineSpacing);
    for (size_t i = start; i < start + length; ++i) {
        if (_text[i] == '\b') _penStays = true;
        const LetterDefinition* definition = _text[i] == '\b' || _text[i] == '\r' ? nullptr : _definitions[i];
        if (!definition) continue;
        letters[i].definition = definition;
        letters[i].line = static_cast<int>(lineWidths.size());
        letters[i].position = {_pen + definition->offsetX * letterScale / contentScale,
                               top - definition->offsetY * letterScale / contentScale};
        if (!_penStays) _pen += advanceOf(i);
        _penStays = false;
    }
}

void LabelLayout::run(std::u16string_view text, std::span<const LetterDefinition* const> definitions,
                      std::span<const int> kernings) {
    _text = text;
    _definitions = definitions;
    _kernings = kernings;
    _pen = 0;
    _penStays = false;
    letters.assign(text.size(), {});
    lineWidths.clear();
    for (size_t i = 0; i < text.size();) {
        if (text[i] == '\n') {
            endLine();
            ++i;
            continue;
        }
        const size_t length = tokenLength(i);
        placeToken(i, length);
        i += length;
    }
    endLine();
    width = *std::ranges::max_element(lineWidths);
    const auto lines = static_cast<float>(lineWidths.size());
    height = lines * lineHeight * letterScale / contentScale + (lines - 1) * lineSpacing;
}

}  // namespace engine

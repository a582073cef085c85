#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "math/Vec2.h"

namespace engine {

struct LetterDefinition;

/// Puts the letters of a text in lines. All lengths are in points; y counts upwards from the top of the first line, so
/// that the letters hang below 0.
class LabelLayout {
public:
    struct Letter {
        /// Of the top left corner; the line's own start comes on top of x.
        Vec2 position;
        /// Null for a character that shows nothing.
        const LetterDefinition* definition = nullptr;
        int line = 0;
    };

    // What it works with.
    float lineHeight = 0;
    float lineSpacing = 0;
    float additionalKerning = 0;
    /// 0: lines end only where the text says so.
    float maxLineWidth = 0;
    /// Lines break between any two letters, not just between words.
    bool breaksWords = false;
    float letterScale = 1;
    /// Pixels for each point.
    float contentScale = 1;

    /// `definitions` has an entry for each character, null where the font lacks it; `kernings` has too, or is empty.
    void run(std::u16string_view text, std::span<const LetterDefinition* const> definitions,
             std::span<const int> kernings);

    // What came out.
    std::vector<Letter> letters;
    std::vector<float> lineWidths;
    float width = 0;
    float height = 0;

private:
    float advanceOf(size_t letter) const;
    float rightEdgeOf(size_t letter, float pen) const;
    size_t tokenLength(size_t start) const;
    void endLine();
    void placeToken(size_t start, size_t length);

    std::u16string_view _text;
    std::span<const LetterDefinition* const> _definitions;
    std::span<const int> _kernings;
    float _pen = 0;
    /// After a backspace: the next letter shares its place with the one behind it.
    bool _penStays = false;
};

}  // namespace engine

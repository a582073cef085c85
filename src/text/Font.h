#pragma once

#include <string_view>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"

namespace engine {

class FontAtlas;

/// A source of letters: a TrueType face, a bitmap font or a character map. Sizes are in whole points; fonts that have
/// but one size ignore them.
class Font : public Ref {
public:
    /// The atlas that labels draw this font from; it keeps the font. Null when it can't be made.
    virtual RefPtr<FontAtlas> createFontAtlas() = 0;
    /// Entry i is how far the pen moves on between the letters i - 1 and i, in pixels; entry 0 is 0. Empty when the
    /// font has no kerning.
    virtual std::vector<int> getHorizontalKernings(std::u16string_view text, int fontSize) = 0;
    /// From one line to the next, in pixels; 0 when the atlas knows it.
    virtual int getFontLineHeight(int /*fontSize*/) { return 0; }
};

}  // namespace engine

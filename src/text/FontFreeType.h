#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "text/Font.h"
#include "text/TrueTypeConfig.h"

struct FT_FaceRec_;
struct FT_StrokerRec_;

namespace engine {

/// A letter's picture: a byte of coverage, or of distance (distanceMap.h), for each pixel.
struct GlyphImage {
    std::vector<uint8_t> pixels;
    int width = 0;
    int height = 0;
    // From the pen on the baseline to the top left pixel, right and up.
    int left = 0;
    int top = 0;
};

/// A TrueType font. It draws letters for its atlas, in the size and with the outline that were set last. Main thread
/// only.
class FontFreeType : public Font {
public:
    /// Null when the file is no font.
    static FontFreeType* create(const TrueTypeConfig& config);
    /// The radius that an outline in points is drawn with, in 64ths of a pixel.
    static unsigned strokeRadius(float outlineSize);
    /// For a restart. Fonts that still live keep what they need.
    static void releaseLibrary();

    ~FontFreeType() override;

    RefPtr<FontAtlas> createFontAtlas() override;
    std::vector<int> getHorizontalKernings(std::u16string_view text, int fontSize) override;
    int getFontLineHeight(int fontSize) override;
    int getFontAscender(int fontSize);

    /// In whole points.
    bool setFontSize(int fontSize);
    /// In points; 0 for none.
    void setOutline(float outlineSize);
    bool hasOutline() const { return _strokeRadius > 0; }

    /// Empty when there is nothing to see, as with a space. The advance is the font's own, and 0 for a letter that the
    /// font hasn't got.
    GlyphImage loadGlyphImage(char16_t letter, int& advance);
    /// The letter grown by the outline.
    GlyphImage loadOutlineImage(char16_t letter);

private:
    struct Library;
    struct File;

    FontFreeType() = default;
    bool openFace(const TrueTypeConfig& config);
    /// Into the face's slot; false when the font hasn't got the letter.
    bool loadGlyph(char16_t letter);
    int getKerning(unsigned firstGlyph, unsigned secondGlyph) const;

    TrueTypeConfig _config;
    // The face reads from the file's bytes, and both belong to the library.
    std::shared_ptr<Library> _library;
    std::shared_ptr<const File> _file;
    FT_FaceRec_* _face = nullptr;
    FT_StrokerRec_* _stroker = nullptr;
    long _faceSize = 0;  // In 64ths of a pixel.
    unsigned _strokeRadius = 0;
};

}  // namespace engine

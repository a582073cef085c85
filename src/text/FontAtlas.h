#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "text/LetterDefinition.h"

namespace engine {

class Font;
class FontFreeType;
class Texture2D;

/// The letters of one font: pictures on pages, and where each letter lies. Labels share it and get it from
/// FontAtlasCache. Main thread only.
///
/// Bitmap fonts fill page 0 once, and their letters are found by character alone. A TrueType atlas serves all sizes and
/// outlines of its face: it draws letters when a text first needs them, and opens another page when one is full. After
/// the last page it starts anew. All letters of a text lie on one page, so that a label draws from a single texture.
class FontAtlas : public Ref {
public:
    static constexpr int CacheTextureWidth = 1024;
    static constexpr int CacheTextureHeight = 1024;

    explicit FontAtlas(Font* font);
    ~FontAtlas() override;

    Font* getFont() const { return _font; }
    /// Pixels from one line to the next, for a size in whole points.
    float getLineHeight(int fontSize) const;
    /// For fonts of one size.
    void setLineHeight(float lineHeight) { _lineHeight = lineHeight; }

    int getPageCount() const { return static_cast<int>(_pages.size()); }
    /// Null for a page that isn't there.
    Texture2D* getTexture(int page) const;
    /// For bitmap fonts: the pages in order.
    void addTexture(Texture2D* texture);
    /// For bitmap fonts. The first definition of a letter stays.
    void addLetterDefinition(char16_t letter, const LetterDefinition& definition);

    /// Sees to it that all letters of a text are on one page, and tells which. Size and outline are in points. False
    /// when there is no room for them: `page` then stays as it was.
    bool prepareLetterDefinitions(std::u16string_view text, int8_t& page, int fontSize, float outlineSize);
    /// Null when the page hasn't got the letter, or there is nothing to show and no way for the pen to go. Good until
    /// the atlas is purged.
    const LetterDefinition* getLetterDefinition(char16_t letter, int page, int fontSize, float outlineSize) const;

    /// Smooth, or the nearest texel.
    void setAntiAliasTexParameters() { setAntiAlias(true); }
    void setAliasTexParameters() { setAntiAlias(false); }
    /// Throws the pages of a TrueType font away; their textures last until the frame is drawn.
    void purge();
    /// Labels whose letters are of another generation have to fetch them again: there was a purge, or a point has other
    /// pixels now.
    int getGeneration();

private:
    struct LetterKey {
        char16_t letter;
        uint16_t fontSize;
        /// In 64ths of a pixel, as letters are drawn: equal keys are equal pictures.
        uint32_t outline;
        bool operator==(const LetterKey&) const = default;
    };
    struct LetterKeyHash {
        size_t operator()(const LetterKey& key) const;
    };
    struct Page {
        RefPtr<Texture2D> texture;
        std::unordered_map<LetterKey, LetterDefinition, LetterKeyHash> letters;
    };

    /// Where the next letter goes: letters stand on shelves, from the top of the page down.
    struct Shelf {
        int x = 0;
        int y = 0;
        int height = 0;
    };
    struct NewLetter;

    LetterKey keyOf(char16_t letter, int fontSize, float outlineSize) const;
    bool addLetters(const std::u16string& letters, int fontSize, float outlineSize);
    NewLetter drawLetter(const LetterKey& key);
    static bool place(std::vector<NewLetter>& letters, Shelf& shelf, int pageHeight);
    bool openPage(std::vector<NewLetter>& letters, Shelf& shelf);
    void fillPage(const std::vector<NewLetter>& letters, int ascender);
    void setAntiAlias(bool antiAlias);
    void setContentScale(float scale);

    RefPtr<Font> _font;
    /// The font itself when it can draw new letters.
    FontFreeType* _freeType;
    std::vector<Page> _pages;
    // The last page, which is still being filled.
    std::vector<uint8_t> _pixels;
    Shelf _shelf;
    float _lineHeight = 0;
    bool _antiAlias = true;
    /// The pixels of a point that the letters are measured with.
    float _contentScale;
    int _generation = 0;
};

}  // namespace engine

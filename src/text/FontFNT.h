#pragma once

#include <string>

#include "math/Vec2.h"
#include "text/Font.h"

namespace engine {

class BMFontConfiguration;
class Texture2D;

/// A bitmap font: a description file and its picture.
class FontFNT : public Font {
public:
    /// The offset, in pixels, is where the font's picture begins within a larger one. Null when either file can't be
    /// read.
    static FontFNT* create(const std::string& file, const Vec2& imageOffset);
    /// Forgets the description files that were read.
    static void purgeCachedData();

    ~FontFNT() override;

    RefPtr<FontAtlas> createFontAtlas() override;
    std::vector<int> getHorizontalKernings(std::u16string_view text, int fontSize) override;
    /// The size the font was drawn in.
    int getConfiguredFontSize() const;

private:
    FontFNT(BMFontConfiguration* configuration, Texture2D* texture, const Vec2& imageOffset);

    RefPtr<BMFontConfiguration> _configuration;
    RefPtr<Texture2D> _texture;
    Vec2 _imageOffset;
};

}  // namespace engine

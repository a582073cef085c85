#pragma once

#include <string>

#include "text/Font.h"

namespace engine {

class Texture2D;

/// A picture cut into cells of one size, a character in each, in the order of their codes.
class FontCharMap : public Font {
public:
    /// From a property list that names the picture. Null when a file can't be read, or holds no whole cell.
    static FontCharMap* create(const std::string& plist);
    // Sizes of a cell, in pixels.
    static FontCharMap* create(const std::string& imageFile, int itemWidth, int itemHeight, int startChar);
    static FontCharMap* create(Texture2D* texture, int itemWidth, int itemHeight, int startChar);

    ~FontCharMap() override;

    RefPtr<FontAtlas> createFontAtlas() override;
    std::vector<int> getHorizontalKernings(std::u16string_view /*text*/, int /*fontSize*/) override { return {}; }

private:
    FontCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startChar);

    RefPtr<Texture2D> _texture;
    int _itemWidth;
    int _itemHeight;
    int _startChar;
};

}  // namespace engine

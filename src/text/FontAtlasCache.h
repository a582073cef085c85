#pragma once

#include <string>

namespace engine {

class FontAtlas;
class Texture2D;
class Vec2;
struct TrueTypeConfig;

/// Font atlases by what they were made from, so that labels with the same font share one. Main thread only.
///
/// Each getter hands out a reference that only releaseFontAtlas gives back: don't retain or release an atlas otherwise.
/// An atlas lives until its last holder gives it back. Getters answer null when the font can't be read.
class FontAtlasCache {
public:
    /// One atlas serves all sizes and outlines of a file, and another one its distance fields.
    static FontAtlas* getFontAtlasTTF(const TrueTypeConfig& config);
    /// The offset, in pixels, is where the font's picture begins within a larger one.
    static FontAtlas* getFontAtlasFNT(const std::string& file, const Vec2& imageOffset);
    static FontAtlas* getFontAtlasCharMap(const std::string& plist);
    // Sizes of a cell, in pixels.
    static FontAtlas* getFontAtlasCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startChar);
    static FontAtlas* getFontAtlasCharMap(const std::string& imageFile, int itemWidth, int itemHeight, int startChar);

    /// False for null and for an atlas that isn't from here.
    static bool releaseFontAtlas(FontAtlas* atlas);
    /// Throws the pages of all TrueType atlases away; their labels have them drawn anew.
    static void purgeCachedData();
};

}  // namespace engine

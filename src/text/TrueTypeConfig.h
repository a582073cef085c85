#pragma once

#include <string>

namespace engine {

/// The letters that a font draws ahead of their use.
enum class GlyphSet : int { Dynamic, PrintableAscii, Latin1, Custom };

/// What a label asks of a TrueType font.
struct TrueTypeConfig {
    std::string fontFilePath;
    /// In points; fonts take whole ones.
    float fontSize = 12;
    GlyphSet glyphs = GlyphSet::Dynamic;
    /// For GlyphSet::Custom.
    std::string customGlyphs;
    /// Letters are drawn as distances to their edge, so that a shader can scale them and make them glow. An outline
    /// rules it out.
    bool distanceFieldEnabled = false;
    /// In points; 0 for none.
    float outlineSize = 0;

    // The label's own business.
    bool italics = false;
    bool bold = false;
    bool underline = false;
    bool strikethrough = false;

    bool usesDistanceField() const { return distanceFieldEnabled && outlineSize <= 0; }
};

}  // namespace engine

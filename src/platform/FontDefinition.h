#pragma once

#include <cstdint>
#include <string>

#include "math/Color.h"
#include "math/Size.h"

namespace engine {

/// How a text drawn with the machine's fonts looks.
struct FontDefinition {
    /// A font's name, or the path of a font file.
    std::string fontName;
    /// In points, which are pixels here.
    int fontSize = 0;
    /// 0 left, 1 centre, 2 right.
    int horizontalAlignment = 1;
    /// 0 top, 1 centre, 2 bottom.
    int verticalAlignment = 1;
    /// The box the text is laid out in; 0 leaves a side free.
    Size dimensions;
    Color3B fillColor = Color3B::WHITE;
    uint8_t fillAlpha = 255;

    bool shadowEnabled = false;
    Size shadowOffset;
    float shadowBlur = 0;
    float shadowOpacity = 0;

    bool strokeEnabled = false;
    Color3B strokeColor;
    uint8_t strokeAlpha = 255;
    float strokeSize = 0;

    bool underline = false;
    bool wrap = true;
    /// 1 cuts what leaves the box off, 2 makes the font smaller until the text fits, others drop lines that don't fit.
    int overflow = 0;
};

}  // namespace engine

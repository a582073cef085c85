#pragma once

#include <string>
#include <vector>

#include "base/Value.h"
#include "math/Rect.h"
#include "scene/PolygonInfo.h"

namespace engine {

/// What a packing tool's property list says of the pictures in a texture. All in pixels.
struct SpriteSheet {
    struct Frame {
        std::string name;
        Rect rect;
        bool rotated = false;
        Vec2 offset;
        Size originalSize;
        bool hasAnchor = false;
        Vec2 anchor;
        // A mesh in the picture, y counting downwards; empty for the whole rectangle.
        std::vector<int> vertices, verticesUV, triangles;
        std::vector<std::string> aliases;
    };

    int format = 0;
    Size size;
    std::string texture;  // As the list names it; empty when it doesn't.
    std::vector<Frame> frames;

    /// Reads a file without making a dictionary of it, and leaves aliases out. False for what isn't a sheet, and for
    /// formats that it doesn't know. Any thread.
    bool read(const std::string& fullPath);
    /// False when it holds no frames.
    bool read(const ValueMap& dictionary);

    /// The texture's path: beside the list, and under the list's own name when it names none.
    std::string texturePath(const std::string& listPath) const;
};

/// "1 2 3"
std::vector<int> parseIntegerList(const std::string& text);
/// False when the lists don't fit together.
bool makePolygon(PolygonInfo& polygon, const Size& textureSize, const Size& spriteSize, const std::vector<int>& vertices,
                 const std::vector<int>& verticesUV, const std::vector<int>& triangles, bool etcHalf);

}  // namespace engine

#pragma once

#include <string>
#include <vector>

#include "base/Value.h"
#include "math/Rect.h"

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

    /// Reads an XML file without making a dictionary of it, and leaves its aliases out. False for what isn't a sheet,
    /// and for formats that it doesn't know. Any thread.
    bool read(const std::string& fullPath);
    /// False when it has no list of frames. Any thread.
    bool read(const ValueMap& dictionary);

    bool isKnownFormat() const { return format >= 0 && format <= 3; }
    /// The texture's file: beside the list, and under the list's own name when it names none.
    std::string textureFile(const std::string& plist) const;
};

/// "1 2 3"
std::vector<int> parseIntegerList(const std::string& text);
/// Lists that count y downwards have their triangles the other way round.
std::vector<int> reverseWinding(std::vector<int> triangles);

}  // namespace engine

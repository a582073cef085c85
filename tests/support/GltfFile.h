#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// Writes small glTF files: the numbers go into one buffer, the rest is given as JSON.
class GltfFile {
public:
    // Each adds an accessor, or a buffer view, and gives its number as a text.
    std::string floats(const std::string& type, const std::vector<float>& numbers);
    std::string shorts(const std::string& type, const std::vector<uint16_t>& numbers);
    std::string bytes(const std::string& content);

    /// The attributes of a square of this side around the origin, facing +z, for a primitive of the mode 5.
    std::string square(float side);
    /// With these members beside "asset", "buffers", "bufferViews" and "accessors".
    std::string binary(const std::string& members) const;
    /// The same as JSON, which expects `buffer()` in a file of that name.
    std::string json(const std::string& members, const std::string& bufferFile) const;
    const std::string& buffer() const { return _buffer; }

    /// The bone "upper" and its child "hand" at (10, 0, 0), which carries a white square of 4 x 4: the mesh `meshName`.
    /// In "turn", "upper" turns by 90 degrees about z in 2 seconds; in "lift", "hand" rises by 10 in 1 second.
    static std::string arm(const std::string& firstAnimation = "turn", const std::string& meshName = "glove");

private:
    std::string accessor(const std::string& type, int componentType, const void* numbers, size_t count, size_t size);

    std::string _buffer, _views, _accessors;
    int _viewCount = 0, _accessorCount = 0;
};

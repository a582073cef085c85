#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Ref.h"

namespace engine {

/// What the description file of a bitmap font says, in pixels. It comes as text or in a binary form.
class BMFontConfiguration : public Ref {
public:
    struct Character {
        uint32_t id = 0;
        // In the picture.
        float x = 0;
        float y = 0;
        float width = 0;
        float height = 0;

        int16_t offsetX = 0;
        int16_t offsetY = 0;
        int16_t advance = 0;
    };

    /// Null when the file can't be read or describes no letters. A file is read once.
    static BMFontConfiguration* load(const std::string& file);
    static void purgeCachedData();

    const std::vector<Character>& getCharacters() const { return _characters; }
    /// The full path of the picture.
    const std::string& getAtlasName() const { return _atlasName; }
    int getLineHeight() const { return _lineHeight; }
    int getFontSize() const { return _fontSize; }
    bool hasKerning() const { return !_kernings.empty(); }
    /// What the pen moves on between two letters.
    int getKerning(char16_t first, char16_t second) const;

private:
    bool read(const std::string& file);
    void readText(std::string_view text, const std::string& file);
    void readBinary(std::string_view bytes, const std::string& file);
    void addKerning(uint32_t first, uint32_t second, int amount);

    std::vector<Character> _characters;
    std::unordered_map<uint32_t, int> _kernings;
    std::string _atlasName;
    int _lineHeight = 0;
    int _fontSize = 0;
};

}  // namespace engine

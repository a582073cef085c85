#pragma once

#include <string>

#include "sprites/AtlasNode.h"

namespace engine {

/// A line of text from a picture cut into cells of one size, a character in each. It takes bytes, not characters: made
/// for scores and figures that change all the time.
class LabelAtlas : public AtlasNode {
public:
    /// The property list names the picture. A label without one, when it can't be read, shows nothing.
    static LabelAtlas* create(const std::string& text, const std::string& plist);
    /// Null without a picture, or when it holds no whole cell. The size of a cell is in points.
    static LabelAtlas* create(const std::string& text, Texture2D* texture, const Size& itemSize, int startChar);
    static LabelAtlas* create(const std::string& text, const std::string& imageFile, const Size& itemSize,
                              int startChar);
    std::string getDescription() const override;

    void setString(const std::string& text);
    const std::string& getString() const { return _text; }

private:
    LabelAtlas() = default;
    ~LabelAtlas() override = default;

    std::string _text;
    int _startChar = 0;
};

}  // namespace engine

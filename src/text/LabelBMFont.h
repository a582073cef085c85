#pragma once

#include "text/Label.h"

namespace engine {

/// A text in a bitmap font, placed by its middle.
class LabelBMFont : public Label {
public:
    /// Null for a font that can't be read.
    static LabelBMFont* create(const std::string& text, const std::string& fontFile, float width = 0,
                               int horizontal = 0, const Vec2& imageOffset = {});
    std::string getDescription() const override;
};

}  // namespace engine

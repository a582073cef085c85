#include "text/LabelBMFont.h"

#include "base/autoreleased.h"

namespace engine {

LabelBMFont* LabelBMFont::create(const std::string& text, const std::string& fontFile, float width, int horizontal,
                                 const Vec2& imageOffset) {
    auto* label = autoreleased(new LabelBMFont);
    if (!label->setBMFontFile(fontFile, imageOffset)) return nullptr;
    label->setAnchorPoint({0.5f, 0.5f});
    label->setCascadeOpacityEnabled(true);
    label->setMaxLineWidth(width);
    label->setAlignment(horizontal, 0);
    label->setString(text);
    return label;
}

std::string LabelBMFont::getDescription() const {
    return "<LabelBMFont | Tag = " + std::to_string(_tag) + ", Label = '" + getString() + "'>";
}

}  // namespace engine

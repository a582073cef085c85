#include "text/LabelBMFont.h"

namespace engine {

LabelBMFont* LabelBMFont::create(const std::string& text, const std::string& fontFile) {
    auto* label = new LabelBMFont;
    label->autorelease();
    if (!label->setBMFontFile(fontFile)) return nullptr;
    label->setAnchorPoint({0.5f, 0.5f});
    label->setCascadeOpacityEnabled(true);
    label->setString(text);
    return label;
}

std::string LabelBMFont::getDescription() const {
    return "<LabelBMFont | Tag = " + std::to_string(_tag) + ", Label = '" + getString() + "'>";
}

}  // namespace engine

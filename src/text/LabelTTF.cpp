#include "text/LabelTTF.h"

#include <algorithm>

#include "base/StringUtils.h"
#include "base/autoreleased.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "scene/Director.h"

namespace engine {

LabelTTF::LabelTTF() : _antialias(_director->isTextureAntiAlias()) {
    _definition.horizontalAlignment = _definition.verticalAlignment = 0;
    setAnchorPoint({0.5f, 0.5f});
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_TEXTURE_COLOR_NO_MVP));
}
LabelTTF::~LabelTTF() = default;

LabelTTF* LabelTTF::create() {
    return autoreleased(new LabelTTF);
}

LabelTTF* LabelTTF::createWithFontDefinition(const std::string& text, const FontDefinition& definition) {
    LabelTTF* label = create();
    label->setTextDefinition(definition);
    label->setString(text);
    return label;
}

std::string LabelTTF::getDescription() const {
    return StringUtils::format("<LabelTTF | FontName = %s, FontSize = %f, Label = '%s'>", getFontName().c_str(),
                               _fontSize, _text.c_str());
}

// --- Settings ---

template <typename T>
void LabelTTF::change(T& setting, const T& value) {
    if (setting == value) return;
    setting = value;
    _dirty = true;
}

void LabelTTF::setString(const std::string& text) {
    change(_text, text);
}
void LabelTTF::setTextDefinition(const FontDefinition& definition) {
    _definition = definition;
    _fontSize = static_cast<float>(definition.fontSize);
    if (definition.shadowEnabled) enableShadow(definition.shadowOffset, SystemText::shadowColorOf(definition));
    _dirty = true;
}
void LabelTTF::setFontName(const std::string& name) {
    change(_definition.fontName, name);
}
void LabelTTF::setFontSize(float size) {
    _fontSize = size;
    change(_definition.fontSize, static_cast<int>(size));
}
void LabelTTF::setDimensions(const Size& dimensions) {
    if (_definition.dimensions.equals(dimensions)) return;
    _definition.dimensions = dimensions;
    _dirty = true;
}
void LabelTTF::setAlignment(int horizontal, int vertical) {
    change(_definition.horizontalAlignment, std::clamp(horizontal, 0, 2));
    change(_definition.verticalAlignment, std::clamp(vertical, 0, 2));
}
void LabelTTF::setTextColor(const Color3B& color) {
    change(_definition.fillColor, color);
}
void LabelTTF::enableStroke(const Color3B& color, float size) {
    change(_definition.strokeEnabled, size > 0);
    change(_definition.strokeColor, color);
    change(_definition.strokeSize, size);
}
void LabelTTF::disableStroke() {
    change(_definition.strokeEnabled, false);
}
void LabelTTF::setEnableUnderline(bool enabled) {
    change(_definition.underline, enabled);
}

// --- The picture ---

void LabelTTF::updatePicture() {
    bool changed = _picture.update();
    _dirty |= _picture.isOutdated();
    // A worker draws one text at a time: what changes in every frame would otherwise never be shown.
    if (_dirty && !(isAsyncEnabled() && _picture.isLoading())) {
        _dirty = false;
        _unreported = changed = true;
        _picture.setText(_text, _definition, isAsyncEnabled());
    }
    // The text before keeps its size until the new one is there.
    if (changed && _picture.getResState() != RES_LOADING) setContentSize(_picture.getSize());
}

Texture2D* LabelTTF::getTexture() const {
    upToDate();
    return _picture.getTexture();
}
const Size& LabelTTF::getContentSize() const {
    upToDate();
    return _contentSize;
}
Rect LabelTTF::getBoundingBox() const {
    upToDate();
    return Node::getBoundingBox();
}

void LabelTTF::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (_visible || isAsyncEnabled()) updatePicture();
    if (_unreported && getResState() != RES_LOADING) {
        _unreported = false;
        if (isAsyncEnabled()) executeRefAsyncCallback();
    }
    Node::visit(renderer, parentTransform, parentFlags);
}

void LabelTTF::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    Mat4 mirrored;
    transform.scale(_flippedX ? -1.0f : 1.0f, _flippedY ? -1.0f : 1.0f, 1, &mirrored);
    _picture.draw(*this, _displayedColor, *renderer, mirrored, flags);
}

}  // namespace engine

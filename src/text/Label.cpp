#include "text/Label.h"

#include <algorithm>
#include <cmath>

#include "base/autoreleased.h"
#include "base/unicode.h"
#include "files/FileUtils.h"
#include "platform/FontDefinition.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"
#include "scene/nodeUtils.h"
#include "sprites/Sprite.h"
#include "text/FontAtlas.h"
#include "text/FontAtlasCache.h"
#include "text/FontFNT.h"
#include "text/LetterDefinition.h"

namespace engine {

Label::Label() {
    setAnchorPoint({0, 0});
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_TEXTURE_COLOR_NO_MVP));
}

Label::~Label() {
    FontAtlasCache::releaseFontAtlas(_atlas);
}

Label* Label::create() {
    return autoreleased(new Label);
}

Label* Label::create(const std::string& text, const std::string& font, float fontSize, const Size& dimensions,
                     int horizontal, int vertical) {
    return FileUtils::getInstance()->isFileExist(font)
               ? createWithTTF(text, font, fontSize, dimensions, horizontal, vertical)
               : createWithSystemFont(text, font, fontSize, dimensions, horizontal, vertical);
}

Label* Label::createWithTTF(const TrueTypeConfig& config, const std::string& text, int horizontal, int vertical,
                            int maxLineWidth) {
    Label* label = create();
    if (!label->setTrueTypeConfig(config)) return nullptr;
    label->setAlignment(horizontal, vertical);
    label->setMaxLineWidth(static_cast<float>(maxLineWidth));
    label->setString(text);
    return label;
}

Label* Label::createWithTTF(const std::string& text, const std::string& fontFile, float fontSize,
                            const Size& dimensions, int horizontal, int vertical) {
    Label* label = create();
    return label->initWithTTF(text, fontFile, fontSize, dimensions, horizontal, vertical) ? label : nullptr;
}

Label* Label::createWithSystemFont(const std::string& text, const std::string& fontName, float fontSize,
                                   const Size& dimensions, int horizontal, int vertical) {
    Label* label = create();
    label->setSystemFontName(fontName);
    label->setSystemFontSize(fontSize);
    label->setDimensions(dimensions.width, dimensions.height);
    label->setAlignment(horizontal, vertical);
    label->setString(text);
    return label;
}

Label* Label::createWithBMFont(const std::string& file, const std::string& text, int horizontal, int maxLineWidth,
                               const Vec2& imageOffset) {
    Label* label = create();
    if (!label->setBMFontFile(file, imageOffset)) return nullptr;
    label->setAlignment(horizontal, 1);
    label->setMaxLineWidth(static_cast<float>(maxLineWidth));
    label->setString(text);
    return label;
}

bool Label::initWithTTF(const std::string& text, const std::string& fontFile, float fontSize, const Size& dimensions,
                        int horizontal, int vertical) {
    TrueTypeConfig config;
    config.fontFilePath = fontFile;
    config.fontSize = fontSize;
    if (!setTrueTypeConfig(config)) return false;
    setMaxLineWidth(0);
    setDimensions(dimensions.width, dimensions.height);
    setAlignment(horizontal, vertical);
    setString(text);
    return true;
}

std::string Label::getDescription() const {
    return "<Label | Tag = " + std::to_string(_tag) + ", Label = >" + _text;
}

int Label::getResState() const {
    if (_kind != Kind::SystemFont) return RES_READY;
    return _contentDirty ? RES_LOADING : _systemText.getResState();
}

// --- The font ---

bool Label::setFontAtlas(FontAtlas* atlas, Kind kind) {
    if (!atlas) setString("");
    takeAtlas(atlas, atlas ? kind : Kind::SystemFont);
    return atlas;
}

void Label::takeAtlas(FontAtlas* atlas, Kind kind) {
    if (atlas != _atlas) _lineHeight.reset();
    // Nothing of the font before may stay: neither a text that a worker still draws, nor letters of its atlas.
    if (atlas) _systemText.clear();
    _layout.letters.clear();
    // The new one is held already: an atlas that stays isn't made again.
    FontAtlasCache::releaseFontAtlas(_atlas);
    _atlas = atlas;
    _kind = kind;
    _page = -1;
    _otherTexture = nullptr;
    _contentDirty = true;
    const char* program = ProgramKey::POSITION_TEXTURE_COLOR_NO_MVP;
    const bool usesDistanceField = kind == Kind::TrueType && _config.usesDistanceField();
    if (!usesDistanceField) _glowColor.reset();
    if (kind == Kind::TrueType) {
        program = usesDistanceField ? ProgramKey::LABEL_DF_NORMAL : ProgramKey::POSITION_TEXTURE_A8_COLOR_NO_MVP;
    }
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(program));
}

bool Label::setTrueTypeConfig(const TrueTypeConfig& config) {
    _config = config;
    _fontSize = config.fontSize;
    _outlineSize = config.outlineSize;
    if (config.italics) enableItalics(true);
    if (config.bold) enableBold(true);
    if (config.underline) enableUnderline(true);
    if (config.strikethrough) enableStrikethrough(true);
    return setFontAtlas(FontAtlasCache::getFontAtlasTTF(config), Kind::TrueType);
}

bool Label::setBMFontFile(const std::string& file, const Vec2& imageOffset, float fontSize) {
    FontAtlas* atlas = FontAtlasCache::getFontAtlasFNT(file, imageOffset);
    if (!setFontAtlas(atlas, Kind::BitmapFont)) return false;
    setBMFontSize(fontSize);
    return true;
}

void Label::setBMFontSize(float size) {
    if (_kind != Kind::BitmapFont) return;
    const auto ownSize = static_cast<float>(static_cast<FontFNT*>(_atlas->getFont())->getConfiguredFontSize());
    change(_fontSize, size > 0 ? size : ownSize / _director->getContentScaleFactor());
}

bool Label::setCharMap(const std::string& plist) {
    return setFontAtlas(FontAtlasCache::getFontAtlasCharMap(plist), Kind::CharMap);
}

bool Label::setCharMap(const std::string& imageFile, int itemWidth, int itemHeight, int startChar) {
    return setFontAtlas(FontAtlasCache::getFontAtlasCharMap(imageFile, itemWidth, itemHeight, startChar),
                        Kind::CharMap);
}

bool Label::setCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startChar) {
    return setFontAtlas(FontAtlasCache::getFontAtlasCharMap(texture, itemWidth, itemHeight, startChar), Kind::CharMap);
}

void Label::setSystemFontName(const std::string& name) {
    change(_systemFontName, name);
    if (_kind != Kind::SystemFont) takeAtlas(nullptr, Kind::SystemFont);
}

void Label::setSystemFontSize(float size) {
    change(_fontSize, size);
    if (_kind != Kind::SystemFont) takeAtlas(nullptr, Kind::SystemFont);
}

float Label::getRenderingFontSize() const {
    return _kind == Kind::CharMap ? getLineHeight() : _fontSize;
}

void Label::setFontDefinition(const FontDefinition& definition) {
    const auto withAlpha = [](const Color3B& color, uint8_t alpha) {
        return Color4B(color.r, color.g, color.b, alpha);
    };
    change(_systemFontName, definition.fontName);
    if (_kind == Kind::SystemFont) change(_fontSize, static_cast<float>(definition.fontSize));
    setAlignment(definition.horizontalAlignment, definition.verticalAlignment);
    setDimensions(definition.dimensions.width, definition.dimensions.height);
    setTextColor(withAlpha(definition.fillColor, definition.fillAlpha));
    if (definition.strokeEnabled && definition.strokeSize > 0) {
        enableOutline(withAlpha(definition.strokeColor, definition.strokeAlpha), definition.strokeSize);
    }
    if (definition.shadowEnabled) enableShadow(SystemText::shadowColorOf(definition), definition.shadowOffset);
}

// --- The text and its box ---

template <typename T>
void Label::change(T& setting, const T& value) {
    if (setting == value) return;
    setting = value;
    _contentDirty = true;
}

void Label::setString(const std::string& text) {
    if (_text == text) return;
    _text = text;
    // Letters are kept when the text can't be read.
    std::u16string characters;
    if (StringUtils::UTF8ToUTF16(text, characters)) _characters = std::move(characters);
    _contentDirty = true;
}

void Label::setDimensions(float width, float height) {
    if (_overflow == Overflow::ResizeHeight) height = 0;
    change(_dimensions.width, width);
    change(_dimensions.height, height);
}

void Label::setMaxLineWidth(float width) {
    change(_maxLineWidth, width);
}
void Label::setAlignment(int horizontal, int vertical) {
    change(_horizontalAlignment, std::clamp(horizontal, 0, 2));
    change(_verticalAlignment, std::clamp(vertical, 0, 2));
}
void Label::setLineBreakWithoutSpace(bool breaks) {
    change(_lineBreakWithoutSpace, breaks);
}
void Label::setLineHeight(float height) {
    change(_lineHeight, std::optional(height));
}
float Label::getLineHeight() const {
    return _atlas ? _lineHeight.value_or(_atlas->getLineHeight(static_cast<int>(_fontSize))) * bitmapScale() : 0;
}
void Label::setLineSpacing(float spacing) {
    change(_lineSpacing, spacing);
}
void Label::setAdditionalKerning(float space) {
    change(_additionalKerning, space);
}
void Label::setEnableWrap(bool wrap) {
    if (_overflow != Overflow::ResizeHeight) change(_wrap, wrap);
}

void Label::setOverflow(Overflow overflow) {
    if (_overflow == overflow || (overflow == Overflow::Shrink && _kind == Kind::CharMap)) return;
    _overflow = overflow;
    _contentDirty = true;
    if (overflow != Overflow::ResizeHeight) return;
    _dimensions.height = 0;
    _wrap = true;
}

int Label::getStringNumLines() {
    updateContent();
    if (_characters.empty()) return 0;
    if (_kind != Kind::SystemFont) return static_cast<int>(_layout.lineWidths.size());
    return 1 + static_cast<int>(std::count(_characters.begin(), _characters.end() - 1, u'\n'));
}

const Size& Label::getContentSize() const {
    upToDate();
    return _contentSize;
}
Rect Label::getBoundingBox() const {
    upToDate();
    return Node::getBoundingBox();
}

// --- Layout ---

void Label::updateContent() {
    if (_systemText.update()) {
        setContentSize(_systemText.getSize());
        _quadsDirty = true;
    }
    const bool isOutdated = _atlas ? _atlas->getGeneration() != _atlasGeneration : _systemText.isOutdated();
    if (!_contentDirty && !isOutdated) return;
    // A worker draws one text at a time: what changes in every frame would otherwise never be shown.
    if (isAsyncEnabled() && _systemText.isLoading()) return;
    _contentDirty = false;
    _unreported = true;
    if (_kind == Kind::SystemFont) {
        layOutSystemText();
    } else {
        layOut();
        // Not earlier: the new letters may have started the font's pages anew.
        _atlasGeneration = _atlas->getGeneration();
    }
    updateLetterSprites();
    _quadsDirty = true;
}

void Label::layOutSystemText() {
    FontDefinition definition;
    definition.fontName = _systemFontName;
    definition.fontSize = static_cast<int>(_fontSize);
    definition.horizontalAlignment = _horizontalAlignment;
    definition.verticalAlignment = _verticalAlignment;
    definition.dimensions = _dimensions;
    _colorInSystemText = _displayedColor;
    definition.fillColor = Color3B(hasColouredSystemOutline() ? tinted(*this, _textColor, false) : _textColor);
    definition.fillAlpha = _textColor.a;
    definition.strokeEnabled = _outlineSize > 0;
    definition.strokeSize = _outlineSize;
    definition.strokeColor = Color3B(_outlineColor);
    definition.strokeAlpha = _outlineColor.a;
    definition.underline = _underline;
    definition.wrap = _wrap;
    definition.overflow = static_cast<int>(_overflow);
    _systemText.setText(_text, definition, isAsyncEnabled());
    // The text before keeps its size until the new one is there.
    if (!_systemText.isLoading()) setContentSize(_systemText.getSize());
}

float Label::bitmapScale() const {
    if (_kind != Kind::BitmapFont) return 1;
    const int ownSize = static_cast<FontFNT*>(_atlas->getFont())->getConfiguredFontSize();
    return _fontSize * _director->getContentScaleFactor() / static_cast<float>(ownSize);
}

void Label::layOut() {
    const float scale = bitmapScale();

    std::vector<const LetterDefinition*> definitions(_characters.size());
    std::vector<int> kernings;
    const auto find = [&](float size) {
        const int points = static_cast<int>(size);
        if (!_atlas->prepareLetterDefinitions(_characters, _page, points, _outlineSize)) _page = -1;
        for (size_t i = 0; i < definitions.size(); ++i) {
            definitions[i] = _atlas->getLetterDefinition(_characters[i], _page, points, _outlineSize);
        }
        kernings = _atlas->getFont()->getHorizontalKernings(_characters, points);
        const float shrinkage = size < _fontSize ? size / _fontSize : 1;
        _layout.lineHeight = _lineHeight ? *_lineHeight * shrinkage : _atlas->getLineHeight(points);
    };
    _layout.contentScale = _director->getContentScaleFactor();
    _layout.lineSpacing = _lineSpacing;
    _layout.additionalKerning = getAdditionalKerning();
    _layout.breaksWords = _lineBreakWithoutSpace;
    _layout.maxLineWidth = !_wrap ? 0 : _dimensions.width > 0 ? _dimensions.width : _maxLineWidth;

    find(_fontSize);
    if (!tryLayout(scale, definitions, kernings) && _overflow == Overflow::Shrink) {
        // The letters at hand tell which size will do.
        float size = _fontSize - 1;
        while (size > 1 && !tryLayout(scale * size / _fontSize, definitions, kernings)) --size;
        if (_kind != Kind::BitmapFont && size >= 1) {
            find(size);
            tryLayout(1, definitions, kernings);
        }
    }
    alignLines();
}

bool Label::tryLayout(float scale, const std::vector<const LetterDefinition*>& definitions,
                      const std::vector<int>& kernings) {
    _layout.letterScale = scale;
    _layout.run(_characters, definitions, kernings);
    const Size& box = _dimensions;
    if (box.height > 0 && _layout.height > box.height) return false;
    return box.width <= 0 || std::ranges::all_of(_layout.letters, [&](const LabelLayout::Letter& letter) {
               return !letter.definition || letter.position.x + letter.definition->width * scale <= box.width + 0.01f;
           });
}

void Label::alignLines() {
    const bool isEmpty = _characters.empty();
    const float width = _dimensions.width > 0 ? _dimensions.width : _layout.width;
    const float height = _dimensions.height > 0 ? _dimensions.height : _layout.height;
    setContentSize(isEmpty ? Size::ZERO : Size(width, height));
    // Letters between two pixels would be blurred.
    const auto whole = [scale = _layout.contentScale](float length) { return std::round(length * scale) / scale; };
    _lineOffsets.clear();
    for (const float line : _layout.lineWidths) {
        _lineOffsets.push_back(whole((width - line) * static_cast<float>(_horizontalAlignment) / 2));
    }
    _letterOffsetY = height - whole((height - _layout.height) * static_cast<float>(_verticalAlignment) / 2);
}

// --- Letters by themselves ---

/// Where a letter stands in the label.
Rect Label::boxOf(const LabelLayout::Letter& letter) const {
    const float width = letter.definition->width * _layout.letterScale;
    const float height = letter.definition->height * _layout.letterScale;
    return {letter.position.x + _lineOffsets[letter.line], letter.position.y + _letterOffsetY - height, width, height};
}

Sprite* Label::getLetter(int index) {
    updateContent();
    if (const auto found = _letters.find(index); found != _letters.end()) return found->second;
    if (_kind == Kind::SystemFont || index < 0 || index >= std::ssize(_layout.letters)) return nullptr;
    if (!_layout.letters[index].definition || _layout.letters[index].definition->width <= 0) return nullptr;
    Sprite* sprite = Sprite::createWithTexture(letterTexture(), Rect());
    sprite->setColor(Color3B(_textColor));
    addChild(sprite);
    _letters[index] = sprite;
    updateLetterSprites();
    updateColor();
    return sprite;
}

void Label::updateLetterSprites() {
    for (auto it = _letters.begin(); it != _letters.end();) {
        const auto [index, sprite] = *it++;
        const LetterDefinition* letter =
            index < std::ssize(_layout.letters) ? _layout.letters[index].definition : nullptr;
        if (!letter || letter->width <= 0) {
            removeChild(sprite, true);
            continue;
        }
        const Rect box = boxOf(_layout.letters[index]);
        sprite->setTexture(letterTexture());
        sprite->setGLProgramState(getGLProgramState());
        sprite->setTextureRect({letter->U, letter->V, letter->width, letter->height});
        sprite->setPosition(box.getMidX(), box.getMidY());
        sprite->setScale(_layout.letterScale);
    }
}

bool Label::hasColouredSystemOutline() const {
    return _kind == Kind::SystemFont && _outlineSize > 0 && !(Color3B(_outlineColor) == Color3B::BLACK);
}

void Label::updateColor() {
    _quadsDirty = true;
    if (hasColouredSystemOutline()) change(_colorInSystemText, _displayedColor);
    for (const auto& [index, sprite] : _letters) {
        sprite->updateDisplayedColor(_displayedColor);
        sprite->updateDisplayedOpacity(_displayedOpacity);
    }
}

void Label::forgetChild(const Node* child) {
    if (std::erase_if(_letters, [child](const auto& letter) { return letter.second == child; })) _quadsDirty = true;
    if (child && child == _underlineNode) forgetUnderlineNode();
}

void Label::destroyChild(Node* child) {
    forgetChild(child);
    Node::destroyChild(child);
}

void Label::removeChild(Node* child, bool cleanup) {
    forgetChild(child);
    Node::removeChild(child, cleanup);
}

void Label::removeAllChildrenWithCleanup(bool cleanup) {
    _letters.clear();
    _quadsDirty = true;
    if (_underlineNode) forgetUnderlineNode();
    Node::removeAllChildrenWithCleanup(cleanup);
}

}  // namespace engine

#include <algorithm>
#include <utility>

#include "drawing/DrawNode.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/Texture2D.h"
#include "scene/frameCommand.h"
#include "scene/nodeUtils.h"
#include "sprites/Sprite.h"
#include "text/FontAtlas.h"
#include "text/Label.h"
#include "text/LetterDefinition.h"
#include "text/sharpTransform.h"

namespace engine {

/// Bold letters are drawn twice, this far apart.
static constexpr float boldOffset = 0.9f;

// --- Effects ---

void Label::setTextColor(const Color4B& color) {
    if (_textColor == color) return;
    const Color4B former = std::exchange(_textColor, color);
    for (const auto& [index, sprite] : _letters) {
        // Unless a script has given it a colour of its own.
        if (sprite->getColor() == Color3B(former)) sprite->setColor(Color3B(color));
    }
    // The machine's text has its colour inside.
    (_kind == Kind::SystemFont ? _contentDirty : _quadsDirty) = true;
}

void Label::enableShadow(const Color4B& color, const Size& offset) {
    _shadowColor = color;
    _shadowOffset = offset;
    updateSystemShadow();
    _quadsDirty = true;
}

void Label::disableShadow() {
    _shadowColor.reset();
    updateSystemShadow();
    _quadsDirty = true;
}

/// The machine's text is drawn twice for its shadow, or else to make it bold.
void Label::updateSystemShadow() {
    if (_shadowColor) {
        _systemText.setShadow(_shadowOffset, *_shadowColor);
    } else if (_bold) {
        _systemText.setShadow({boldOffset, 0}, std::nullopt);
    } else {
        _systemText.removeShadow();
    }
}

void Label::enableOutline(const Color4B& color, float size) {
    size = std::max(size, 0.0f);
    if (_outlineSize == size && (size == 0 || _outlineColor == color)) return;
    _outlineColor = color;
    _outlineSize = size;
    _contentDirty = true;
    if (_kind != Kind::TrueType || _config.outlineSize == size) return;
    // An outline and a distance field rule each other out.
    TrueTypeConfig config = _config;
    config.outlineSize = size;
    config.distanceFieldEnabled = false;
    setTrueTypeConfig(config);
}

void Label::enableGlow(const Color4B& color) {
    if (_kind != Kind::TrueType) return;
    _glowColor = color;
    _quadsDirty = true;
    if (_config.usesDistanceField()) return;
    TrueTypeConfig config = _config;
    config.outlineSize = 0;
    config.distanceFieldEnabled = true;
    setTrueTypeConfig(config);
}

void Label::disableGlow() {
    if (_kind != Kind::TrueType || !_config.distanceFieldEnabled) return;
    TrueTypeConfig config = _config;
    config.distanceFieldEnabled = false;
    setTrueTypeConfig(config);
}

void Label::enableUnderline(bool enabled) {
    if (_underline == enabled) return;
    _underline = enabled;
    updateUnderlineNode();
}
void Label::enableStrikethrough(bool enabled) {
    if (_strikethrough == enabled) return;
    _strikethrough = enabled;
    updateUnderlineNode();
}
void Label::enableBold(bool enabled) {
    if (_bold == enabled) return;
    _bold = enabled;
    updateSystemShadow();
    _contentDirty = true;
}

void Label::disableEffect(Effect effect) {
    const auto ends = [effect](Effect one) { return effect == one || effect == Effect::All; };
    if (ends(Effect::Shadow)) disableShadow();
    if (ends(Effect::Glow)) disableGlow();
    if (ends(Effect::Outline)) disableOutline();
    if (ends(Effect::Italics)) enableItalics(false);
    if (ends(Effect::Bold)) enableBold(false);
    if (ends(Effect::Underline)) enableUnderline(false);
    if (ends(Effect::Strikethrough)) enableStrikethrough(false);
}

void Label::updateUnderlineNode() {
    _contentDirty = true;
    if (!_underline && !_strikethrough) {
        removeChild(_underlineNode, true);
    } else if (!_underlineNode) {
        constexpr int aboveAllOthers = 100000;
        _underlineNode = DrawNode::create(1);
        addChild(_underlineNode, aboveAllOthers);
    }
}

void Label::forgetUnderlineNode() {
    _underlineNode = nullptr;
    _underline = _strikethrough = false;
    _contentDirty = true;
}

void Label::setBlendFunc(const BlendFunc& blend) {
    _blend = blend;
    _systemText.setBlendFunc(blend);
    _quadsDirty = true;
}

void Label::setOpacityModifyRGB(bool modify) {
    _opacityModifyRGB = modify;
    _quadsDirty = true;
}

bool Label::isOpacityModifyRGB() const {
    if (_opacityModifyRGB) return *_opacityModifyRGB;
    const Texture2D* texture = letterTexture();
    return texture && texture->hasPremultipliedAlpha();
}

BlendFunc Label::getBlendFunc() const {
    if (_blend) return *_blend;
    if (_kind == Kind::SystemFont) return _systemText.getBlendFunc();
    const Texture2D* texture = letterTexture();
    return BlendFunc::ofPicture(texture && texture->hasPremultipliedAlpha());
}

Texture2D* Label::getTexture() {
    updateContent();
    return _atlas ? letterTexture() : _systemText.getTexture();
}

void Label::setTexture(Texture2D* texture) {
    if (!_atlas) return;
    _otherTexture = texture;
    _contentDirty = true;
}

Texture2D* Label::letterTexture() const {
    if (_otherTexture) return _otherTexture;
    return _atlas ? _atlas->getTexture(_page) : nullptr;
}

// --- Quads ---

/// Cuts off what lies above or below the box.
static bool clip(Rect& place, Rect& picture, float scale, float boxHeight) {
    const float above = place.getMaxY() - boxHeight, below = -place.getMinY();
    if (above > 0) {
        place.size.height -= above;
        picture.origin.y += above / scale;
        picture.size.height -= above / scale;
    }
    if (below > 0) {
        place.origin.y = 0;
        place.size.height -= below;
        picture.size.height -= below / scale;
    }
    return place.size.height > 0;
}

/// One quad for each letter, or for each letter's outline.
void Label::addLetters(const Color4B& tint, const Vec2& offset, bool outlines) {
    const Texture2D* texture = letterTexture();
    const Size size = texture->getContentSize();
    const float scale = _layout.letterScale, pixel = scale / _layout.contentScale;
    for (size_t i = 0; i < _layout.letters.size(); ++i) {
        const LabelLayout::Letter& letter = _layout.letters[i];
        if (!letter.definition || (!_letters.empty() && _letters.contains(static_cast<int>(i)))) continue;
        const LetterDefinition& definition = *letter.definition;
        const LetterBox& box = outlines ? definition.outline : definition;
        if (box.width <= 0 || box.height <= 0) continue;

        Rect picture(box.U, box.V, box.width, box.height);
        Rect place(letter.position.x + _lineOffsets[letter.line] + (box.offsetX - definition.offsetX) * pixel,
                   letter.position.y + _letterOffsetY - (box.offsetY - definition.offsetY) * pixel - box.height * scale,
                   box.width * scale, box.height * scale);
        if (_dimensions.height > 0 && !clip(place, picture, scale, _contentSize.height)) continue;
        if (_dimensions.width > 0 && (_overflow == Overflow::Clamp || _overflow == Overflow::Shrink)) {
            if (place.getMidX() < 0 || place.getMidX() > _contentSize.width) continue;
        }
        place.origin = place.origin + offset;
        const Rect texCoords(picture.origin.x / size.width, picture.origin.y / size.height,
                             picture.size.width / size.width, picture.size.height / size.height);
        _quads.emplace_back().setRect(place, texCoords, tint);
    }
}

void Label::addLine(float x, float y, float width, float lineHeight) {
    const float thickness = lineHeight / 6;
    const bool premultiplied = _atlas ? isOpacityModifyRGB() : getBlendFunc() == BlendFunc::ALPHA_PREMULTIPLIED;
    _lines.emplace_back().setRect({x, y - thickness / 2, width, thickness}, Rect(),
                                  tinted(*this, _textColor, premultiplied));
}

void Label::addUnderlines() {
    const float lineHeight = _layout.height / static_cast<float>(_layout.lineWidths.size());
    for (size_t i = 0; i < _layout.lineWidths.size(); ++i) {
        const float bottom = _letterOffsetY - static_cast<float>(i + 1) * lineHeight;
        if (_underline) addLine(_lineOffsets[i], bottom, _layout.lineWidths[i], lineHeight);
        if (_strikethrough) addLine(_lineOffsets[i], bottom + lineHeight / 2, _layout.lineWidths[i], lineHeight);
    }
}

void Label::updateQuads() {
    _quads.clear();
    _lines.clear();
    _glowCount = 0;
    // The machine's text has its underline inside.
    if (!_atlas && _strikethrough) addLine(0, _contentSize.height / 2, _contentSize.width, _contentSize.height);
    if (_characters.empty() || !letterTexture()) return;
    const bool modifyRGB = isOpacityModifyRGB();
    const Color4B textTint = tinted(*this, _textColor, modifyRGB);
    if (_glowColor) {
        addLetters(faded(*this, *_glowColor, modifyRGB), {}, false);
        _glowCount = static_cast<int>(_quads.size());
    }
    const bool hasOutlines = _kind == Kind::TrueType && _outlineSize > 0;
    if (_shadowColor) {
        addLetters(faded(*this, *_shadowColor, modifyRGB), {_shadowOffset.width, _shadowOffset.height}, hasOutlines);
    }
    if (hasOutlines) addLetters(faded(*this, _outlineColor, modifyRGB), {}, true);
    if (_bold) addLetters(textTint, {boldOffset, 0}, false);
    addLetters(textTint, {}, false);
    if (_underline || _strikethrough) addUnderlines();
}

// --- Drawing ---

void Label::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (_visible || isAsyncEnabled()) updateContent();
    if (_unreported && getResState() != RES_LOADING) {
        _unreported = false;
        if (isAsyncEnabled()) executeRefAsyncCallback();
    }
    Node::visit(renderer, parentTransform, parentFlags);
}

void Label::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    // A child that was visited since may have started the font's pages anew.
    updateContent();
    if (_kind == Kind::SystemFont) {
        const Color3B& light = hasColouredSystemOutline() ? Color3B::WHITE : _displayedColor;
        _systemText.draw(*this, light, *renderer, transform, flags);
    }
    if (!renderer->isTransientMode() && !renderer->checkVisibility(transform, _contentSize)) return;
    if (_quadsDirty) {
        updateQuads();
        _quadsDirty = false;
    }
    const Mat4 sharp = sharpTransform(*this, transform);
    const auto draw = [&](QuadCommand& own, TexturedQuad* quads, size_t count, unsigned texture,
                          GLProgramState* state) {
        if (count == 0) return;
        QuadCommand& command = frameCommand(*renderer, own, *this, flags);
        command.init(_globalZOrder, texture, state, getBlendFunc(), quads, static_cast<int>(count), sharp, flags);
        renderer->addCommand(&command);
    };
    const Texture2D* page = letterTexture();
    const unsigned texture = page ? page->getName() : 0;
    if (_glowCount > 0) {
        draw(_glowCommand, _quads.data(), _glowCount, texture,
             GLProgramState::getOrCreateWithGLProgramName(ProgramKey::LABEL_DF_GLOW));
    }
    draw(_letterCommand, _quads.data() + _glowCount, _quads.size() - _glowCount, texture, getGLProgramState());
    if (!_lines.empty() && _underlineNode && _underlineNode->isVisible()) {
        draw(_lineCommand, _lines.data(), _lines.size(), 0,
             GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_COLOR_NO_MVP));
    }
}

}  // namespace engine

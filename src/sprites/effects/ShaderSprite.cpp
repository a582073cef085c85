#include "sprites/effects/ShaderSprite.h"

#include <algorithm>
#include <utility>

#include "base/StringUtils.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Director.h"
#include "scene/frameCommand.h"
#include "sprites/SpriteFrame.h"
#include "sprites/effects/LocalTrianglesCommand.h"
#include "sprites/palettes/TColorManager.h"
#include "sprites/palettes/TrianglesTColorCommand.h"

namespace engine::extension {

struct ShaderSprite::Palette {
    // The marks that tell of changed vertices are left to the sprite's usual command.
    Palette() { command.setWorldSpace(false); }

    std::string name;
    std::string key;
    bool isWaitingForFile = true;
    bool lacksMask = false;  // It names one that can't be read, and so recolours nothing.
    // From the TColor.
    TColorTransform transform;
    Vec4 subRectangle;
    RefPtr<Texture2D> mask;
    TrianglesTColorCommand command;
};

ShaderSprite::ShaderSprite() = default;
ShaderSprite::~ShaderSprite() = default;

// --- Creation ---

ShaderSprite* ShaderSprite::create() {
    return autoreleased(new ShaderSprite, &ShaderSprite::init);
}
ShaderSprite* ShaderSprite::create(const std::string& file) {
    return autoreleased(new ShaderSprite, [&](Sprite& sprite) { return sprite.initWithFile(file); });
}
ShaderSprite* ShaderSprite::create(const std::string& file, const Rect& rect) {
    return autoreleased(new ShaderSprite, [&](Sprite& sprite) { return sprite.initWithFile(file, rect); });
}
ShaderSprite* ShaderSprite::createWithTexture(Texture2D* texture) {
    return autoreleased(new ShaderSprite, [&](Sprite& sprite) { return sprite.initWithTexture(texture); });
}
ShaderSprite* ShaderSprite::createWithTexture(Texture2D* texture, const Rect& rect, bool rotated) {
    return autoreleased(new ShaderSprite,
                        [&](Sprite& sprite) { return sprite.initWithTexture(texture, rect, rotated); });
}
ShaderSprite* ShaderSprite::createWithSpriteFrame(SpriteFrame* frame) {
    return autoreleased(new ShaderSprite, [&](Sprite& sprite) { return sprite.initWithSpriteFrame(frame); });
}
ShaderSprite* ShaderSprite::createWithSpriteFrameName(const std::string& name) {
    return autoreleased(new ShaderSprite, [&](Sprite& sprite) { return sprite.initWithSpriteFrameName(name); });
}

// --- Another picture ---

bool ShaderSprite::initWithTexture(Texture2D* texture, const Rect& rect, bool rotated) {
    _rectBeforeRepeat = rect;
    if (!Sprite::initWithTexture(texture, rect, rotated)) return false;
    if (isRepeating()) updateShaderState();
    return true;
}

void ShaderSprite::setSpriteFrame(SpriteFrame* frame) {
    Sprite::setSpriteFrame(frame);
    if (isRepeating()) updateShaderState();
}

bool ShaderSprite::hasOwnProgram() const {
    return _mode == EffectMode::NONE && !_hasPalette && !_repeatsAlways && Sprite::hasOwnProgram();
}

// --- Effects ---

void ShaderSprite::setMode(EffectMode mode) {
    _mode = mode;
    if (mode != EffectMode::CUSTOM) _customState = nullptr;
    updateShaderState();
}

void ShaderSprite::clearEffect() {
    if (_mode != EffectMode::NONE) restoreDefaultShader();
}

void ShaderSprite::setGrey(bool on) {
    if (on == isGrey()) return;
    if (isRepeatMode()) return setMode(on ? EffectMode::GREY_REPEAT : EffectMode::REPEAT);
    setMode(on ? EffectMode::GREY : EffectMode::NONE);
}

void ShaderSprite::setLight(int level) {
    _lightLevel = std::clamp(level, 0, 2 * noLight);
    if (_lightLevel != noLight) return setMode(EffectMode::LIGHT);
    if (_mode == EffectMode::LIGHT) restoreDefaultShader();
}

void ShaderSprite::setHSL(bool on, int hue, int saturation, int brightness) {
    // Too many turns for its 16 bits lose whole ones.
    _hue = static_cast<int16_t>(on ? hue % (90 * 360) : 0);
    _saturation = static_cast<int16_t>(on ? saturation : 0);
    _brightness = static_cast<int16_t>(on ? brightness : 0);
    if (on) return setMode(EffectMode::HSL);
    if (_mode == EffectMode::HSL) restoreDefaultShader();
}

bool ShaderSprite::getHSL(int& hue, int& saturation, int& brightness) const {
    hue = _hue;
    saturation = _saturation;
    brightness = _brightness;
    return _mode == EffectMode::HSL;
}

void ShaderSprite::setBlur(bool on, float radius, float sampleNum) {
    _blurRadius = radius;
    _blurSamples = sampleNum;
    if (on) return setMode(EffectMode::BLUR);
    if (_mode == EffectMode::BLUR) restoreDefaultShader();
}

void ShaderSprite::setRepeat(bool on, int repeatType, bool grey) {
    if (!on) {
        if (isRepeatMode()) setMode(isGrey() ? EffectMode::GREY : EffectMode::NONE);
        return;
    }
    _repeatType = repeatType;
    if (isRepeatMode()) return updateShaderState();
    _rectBeforeRepeat = _rect;
    setMode(grey || isGrey() ? EffectMode::GREY_REPEAT : EffectMode::REPEAT);
}

void ShaderSprite::repeatAlways(RepeatType type) {
    _repeatsAlways = true;
    _repeatType = type;
    _rectBeforeRepeat = _rect;
    updateShaderState();
}

void ShaderSprite::setCustomEffect(bool on, GLProgramState* state, bool enableBatchDraw) {
    if (!on) {
        if (_mode == EffectMode::CUSTOM) restoreDefaultShader();
        return;
    }
    if (!state || (_mode == EffectMode::CUSTOM && state == _glProgramState)) return;
    _customState = state;
    _batchesCustomEffect = enableBatchDraw;
    setMode(EffectMode::CUSTOM);
}

// --- Programs ---

bool ShaderSprite::isFromETC() const {
    return isReady(_texture) && _texture->isFromETC();
}

float ShaderSprite::lightStrength() const {
    return _mode == EffectMode::LIGHT ? static_cast<float>(_lightLevel - noLight) / noLight : 0;
}

GLProgramState& ShaderSprite::useOwnState(const char* programKey) {
    if (_ownProgramKey != programKey) {
        _ownState = GLProgramState::create(GLProgramCache::getInstance()->getGLProgram(programKey));
        _ownProgramKey = programKey;
    }
    _ownState->setUniformInt("u_isETC", isFromETC());
    setGLProgramState(_ownState);
    return *_ownState;
}

void ShaderSprite::updateShaderState() {
    if (showsPalette()) return usePaletteProgram();
    if (isRepeating()) return useRepeatProgram();
    switch (_mode) {
        case EffectMode::GREY:
            // With the state that all share, grey sprites of one texture are drawn together.
            if (!isFromETC()) return setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(ProgramKey::GREY));
            useOwnState(ProgramKey::GREY);
            return;
        case EffectMode::LIGHT:
            return useOwnState(ProgramKey::BLOOM).setUniformFloat("u_Bloom", lightStrength());
        case EffectMode::HSL:
            return useOwnState(ProgramKey::HSL)
                .setUniformVec3("vHSL", {_hue / 360.0f, _saturation / 100.0f, _brightness / 100.0f});
        case EffectMode::BLUR:
            return useBlurProgram();
        case EffectMode::CUSTOM:
            return setGLProgramState(_customState);
        default:
            return Sprite::setDefaultProgram();
    }
}

void ShaderSprite::useBlurProgram() {
    GLProgramState& state = useOwnState(ProgramKey::BLUR);
    state.setUniformFloat("blurRadius", _blurRadius);
    state.setUniformFloat("sampleNum", _blurSamples);
    if (!isReady(_texture)) return;
    const Size& pixels = _texture->getContentSizeInPixels();
    state.setUniformVec2("resolution", {pixels.width, pixels.height});
}

Rect ShaderSprite::tile() const {
    if (_spriteFrame) return _spriteFrame->getRect();
    return _rectBeforeRepeat.equals(Rect::ZERO) ? wholeRect(_texture) : _rectBeforeRepeat;
}

/// Where a tile starts along one axis of the texture and how long it is, in texture coordinates. A small part of a
/// sheet keeps half a texel from its neighbours.
static Vec2 tileSpan(float start, float length, int textureLength, bool isLargeEnough) {
    const auto whole = static_cast<float>(textureLength);
    const float inset = isLargeEnough && length / whole < 0.4f ? 0.5f : 0;
    return {(start + inset) / whole, (length - 2 * inset) / whole};
}

void ShaderSprite::useRepeatProgram() {
    GLProgramState& state = useOwnState(ProgramKey::REPEAT);
    state.setUniformInt("u_repeatType", _repeatType);
    state.setUniformInt("u_isGrey", isGrey());
    state.setUniformFloat("u_Bloom", lightStrength());
    if (!isReady(_texture)) return;

    const Rect rect = tile();
    const float scale = _director->getContentScaleFactor() * (_spriteFrame && _spriteFrame->isLowRes() ? 0.5f : 1);
    const float width = rect.size.width * scale, height = rect.size.height * scale;
    // A turned picture takes its width down the texture.
    const Vec2 u = tileSpan(rect.origin.x * scale, _rectRotated ? height : width, _texture->getPixelsWide(), width > 5);
    const Vec2 v = tileSpan(rect.origin.y * scale, _rectRotated ? width : height, _texture->getPixelsHigh(), width > 5);
    state.setUniformVec2("u_contentSize", {rect.size.width, rect.size.height});
    state.setUniformVec4("u_texCoords", {u.x, v.x, _rectRotated ? v.y : u.y, _rectRotated ? u.y : v.y});
    state.setUniformInt("u_isTexRotated", _rectRotated);
}

void ShaderSprite::usePaletteProgram() {
    using Command = TrianglesTColorCommand;
    GLProgramState& state = useOwnState(ProgramKey::TEMPLATE_COLOR);
    Command::setColorTransform(state, _palette->transform);
    Command::setMode(state, isGrey() ? Command::GREY : _mode == EffectMode::LIGHT ? Command::LIGHT : Command::PLAIN);
    Command::setBloom(state, lightStrength());
    state.setUniformVec4("u_sePos", _palette->subRectangle);
}

// --- Palette ---

bool ShaderSprite::setPalProject(const std::string& name, int red, int green, int blue) {
    if (red == 0 && green == 0 && blue == 0) {
        clearPalette();
        return false;
    }
    if (!_palette) _palette = std::make_unique<Palette>();
    _palette->name = name;
    _palette->key = StringUtils::format("%d,%d,%d", std::max(red, 0), std::max(green, 0), std::max(blue, 0));
    _palette->isWaitingForFile = true;
    _hasPalette = true;
    // Scripts may have given the manager another program since.
    _ownProgramKey = nullptr;
    takeTColor();
    return _hasPalette;
}

void ShaderSprite::clearPalette() {
    if (_palette) _palette->lacksMask = false;
    if (!std::exchange(_hasPalette, false)) return;
    _palette->mask = nullptr;
    updateShaderState();
}

/// If its file is there by now.
void ShaderSprite::takeTColor() {
    const TColorManager& manager = *TColorManager::getInstance();
    const TColorManager::State state = manager.getPalProjectState(_palette->name);
    if (state == TColorManager::LOADING) return;
    if (state == TColorManager::UNKNOWN) return clearPalette();
    TColor& tcolor = *manager.getTColor(_palette->name);
    _palette->transform = *tcolor.getColorVector(_palette->key);
    _palette->subRectangle = tcolor.getSubRectangle();
    _palette->mask = manager.isAsyncEnabled() || isAsyncEnabled() ? tcolor.getTextureAsync() : tcolor.getTexture();
    _palette->isWaitingForFile = false;
    updateShaderState();
    if (tcolor.namesMask() && !_palette->mask) loseMask();
}

void ShaderSprite::loseMask() {
    logError("ERROR: the mask of the TColor %s can't be read", _palette->name.c_str());
    clearPalette();
    _palette->lacksMask = true;
}

void ShaderSprite::setPaletteTexture(Texture2D* texture) {
    if (!_palette) return;
    _palette->mask = texture;
    if (!texture || !std::exchange(_palette->lacksMask, false)) return;
    _hasPalette = true;
    updateShaderState();
}

void ShaderSprite::setPaletteTexture(const std::string& file) {
    if (_palette) setPaletteTexture(TextureCache::getInstance()->addImage(file));
}

Texture2D* ShaderSprite::getPaletteTexture() const {
    return _palette ? _palette->mask.get() : nullptr;
}

/// False while the sprite would show in colours that it isn't meant to have.
bool ShaderSprite::preparePalette() {
    if (_palette->isWaitingForFile) takeTColor();
    if (_hasPalette && _palette->mask && _palette->mask->hasFailed()) loseMask();
    if (!_hasPalette) return true;
    return !_palette->isWaitingForFile && (!_palette->mask || isReady(_palette->mask));
}

// --- Drawing ---

void ShaderSprite::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (_hasPalette && !preparePalette()) return;
    // What a render texture has captured keeps the values that it has now.
    if (renderer->isTransientMode()) _ownProgramKey = nullptr;
    const bool needsOwnSpace = isRepeating() || (_mode == EffectMode::CUSTOM && !_batchesCustomEffect);
    if (_batchNode || (!showsPalette() && !needsOwnSpace)) return Sprite::draw(renderer, transform, flags);

    if (!isReady(_texture)) return;
    if (!renderer->isTransientMode() && !updateInsideBounds(renderer, transform, flags)) return;
    if (showsPalette()) return drawWithPalette(renderer, transform, flags);
    drawInOwnSpace(renderer, transform, flags);
}

void ShaderSprite::drawWithPalette(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    TrianglesTColorCommand& command = frameCommand(*renderer, _palette->command, *this, flags);
    command.init(_globalZOrder, _texture->getName(), _palette->mask ? _palette->mask->getName() : 0, _glProgramState,
                 _blendFunc, _polyInfo.triangles, transform, flags);
    renderer->addCommand(&command);
}

void ShaderSprite::drawInOwnSpace(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (!_localCommand) {
        _localCommand = std::make_unique<LocalTrianglesCommand>();
        _localCommand->setWorldSpace(false);
    }
    LocalTrianglesCommand& command = frameCommand(*renderer, *_localCommand, *this, flags);
    command.init(_globalZOrder, _texture->getName(), _glProgramState, _blendFunc, _polyInfo.triangles, transform,
                 flags);
    renderer->addCommand(&command);
}

}  // namespace engine::extension

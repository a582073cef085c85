#include "animation/nodes/CAniSprite.h"

#include <algorithm>
#include <span>

#include "base/autoreleased.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/programs/builtInShaders.h"

namespace engine::extension {

CAniSprite* CAniSprite::create() {
    return autoreleased(new CAniSprite, &CAniSprite::init);
}

CAniSprite* CAniSprite::createWithTexture(Texture2D* texture, const Rect& rect, bool rotated) {
    return autoreleased(new CAniSprite, [&](Sprite& sprite) { return sprite.initWithTexture(texture, rect, rotated); });
}

CAniSprite* CAniSprite::createWithSpriteFrame(SpriteFrame* frame) {
    return autoreleased(new CAniSprite, [&](Sprite& sprite) { return sprite.initWithSpriteFrame(frame); });
}

void CAniSprite::setBrightness(float brightness) {
    _brightness = brightness > -1 ? std::min(brightness, 1.0f) : -1;
    updateColor();
}

void CAniSprite::setAdditive(bool additive) {
    _additive = additive;
    updateColor();
}

void CAniSprite::updateColor() {
    // The program doubles it again.
    const float strength = (_opacityModifyRGB ? _displayedOpacity / 255.0f : 1) * (_brightness + 1) * 0.5f;
    const auto channel = [strength](uint8_t value) { return static_cast<uint8_t>(value * strength); };
    // Without alpha nothing of the background is covered.
    const Color4B color(channel(_displayedColor.r), channel(_displayedColor.g), channel(_displayedColor.b),
                        _additive ? 0 : _displayedOpacity);
    Triangles& triangles = _polyInfo.triangles;
    for (TexturedVertex& vertex : std::span(triangles.verts, triangles.vertCount)) vertex.color = color;
    triangles.verticesChanged = true;
}

static constexpr const char* fragmentShader = R"(
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;

void main() {
    gl_FragColor = v_fragmentColor * texture2D(CC_Texture0, v_texCoord);
    gl_FragColor.rgb *= 2.0;
}
)";

/// A plain sprite's program with another second half.
static GLProgram* makeProgram() {
    const BuiltInShader plain = builtInShader(ProgramKey::POSITION_TEXTURE_COLOR_NO_MVP);
    return GLProgram::createWithByteArrays(plain.vertex.c_str(), fragmentShader);
}

void CAniSprite::setGLProgramState(GLProgramState*) {
    static const std::string key = "ShaderAniSprite";
    GLProgramCache& cache = *GLProgramCache::getInstance();
    if (!cache.getGLProgram(key)) cache.addGLProgram(makeProgram(), key);
    if (GLProgram* program = cache.getGLProgram(key)) setGLProgram(program);
}

}  // namespace engine::extension

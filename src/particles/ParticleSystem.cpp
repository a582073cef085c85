#include "particles/ParticleSystem.h"

#include "renderer/programs/GLProgramState.h"
#include "scene/Director.h"
#include "sprites/SpriteFrame.h"

namespace engine {

ParticleSystem::ParticleSystem() = default;
ParticleSystem::~ParticleSystem() = default;

// --- Settings that scripts change ---

static constexpr float ParticleSettings::*numberedSettings[] = {
    &ParticleSettings::lifeVar,    &ParticleSettings::angle,        &ParticleSettings::angleVar,
    &ParticleSettings::startSize,  &ParticleSettings::startSizeVar, &ParticleSettings::endSize,
    &ParticleSettings::endSizeVar, &ParticleSettings::startSpin,    &ParticleSettings::startSpinVar,
    &ParticleSettings::endSpin,    &ParticleSettings::endSpinVar,
};

float ParticleSystem::getParticleParam(int index) const {
    return index >= 0 && index < std::ssize(numberedSettings) ? getSettings().*numberedSettings[index] : 0;
}
void ParticleSystem::setParticleParam(int index, float value) {
    if (index >= 0 && index < std::ssize(numberedSettings)) _simulation.settings.*numberedSettings[index] = value;
}

void ParticleSystem::setTotalParticles(int total) {
    _simulation.settings.setTotalParticles(total);
    resetSystem();
}

// --- Picture and blending ---

void ParticleSystem::setTexture(Texture2D* texture) {
    _spriteFrame = nullptr;
    setPicture(texture);
}

void ParticleSystem::setDisplayFrame(SpriteFrame* frame) {
    _spriteFrame = frame;
    setPicture(frame ? frame->getTexture() : nullptr);
}

void ParticleSystem::setPicture(Texture2D* texture) {
    _texture = texture;
    _hasPicture = isReady(texture);
    if (!_hasPicture || _resState == RES_FAILED) _resState = RES_LOADING;
    if (!_hasPicture) return;
    updateBlendFunc();
    updateTexCoords();
    setGLProgramState(GLProgramState::getOrCreateForPictures(texture->isFromETC()));
}

void ParticleSystem::updateBlendFunc() {
    if (!_hasPicture) return;
    BlendFunc& blend = _simulation.settings.blendFunc;
    _opacityModifyRGB = blend == BlendFunc::ALPHA_PREMULTIPLIED && _texture->hasPremultipliedAlpha();
    if (blend == BlendFunc::ALPHA_PREMULTIPLIED && !_opacityModifyRGB) blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
}

void ParticleSystem::setBlendFunc(const BlendFunc& blend) {
    if (getBlendFunc() == blend) return;
    _simulation.settings.blendFunc = blend;
    updateBlendFunc();
}

void ParticleSystem::setBlendAdditive(bool additive) {
    _simulation.settings.blendFunc = additive ? BlendFunc::ADDITIVE : BlendFunc::ALPHA_PREMULTIPLIED;
    // Adding keeps the colours as the file's blending had them: effects are tuned to that.
    if (!additive) updateBlendFunc();
}

// --- Life ---

void ParticleSystem::startWhenReady() {
    if (_resState != RES_LOADING || !_isLoaded) return;
    if (!_hasPicture) setPicture(_spriteFrame ? _spriteFrame->getTexture() : _texture.get());
    if (!_hasPicture) {
        if (_texture && _texture->hasFailed()) fail();
        return;
    }
    _resState = RES_READY;
    scheduleUpdateWithPriority(1);
    if (isAsyncEnabled()) executeRefAsyncCallback();
}

bool ParticleSystem::fail() {
    _resState = RES_FAILED;
    if (isAsyncEnabled()) executeRefAsyncCallback();
    return false;
}

void ParticleSystem::onEnter() {
    Node::onEnter();
    if (_resState == RES_READY) scheduleUpdateWithPriority(1);
}

void ParticleSystem::onExit() {
    unscheduleUpdate();
    Node::onExit();
}

Vec2 ParticleSystem::emitterPosition() const {
    const Mat4& toParent = getNodeToParentTransform();
    switch (_positionType) {
        case FREE:
            return convertToWorldSpace(Vec2());
        case RELATIVE:
            return {toParent.m[12], toParent.m[13]};
        default:
            return {};
    }
}

void ParticleSystem::update(float dt) {
    if (_simulation.update(dt, emitterPosition())) reportFinish(*this);
}

void ParticleSystem::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    startWhenReady();
    if (!_visible) return;
    uint32_t flags = processParentFlags(parentTransform, parentFlags);
    bool onCamera = false;
    if (!visitCameraStep(flags, onCamera)) return;
    // Particles fly anywhere, so only a clip rectangle without an area is sure to hide them.
    const bool isClippedAway = _hasClipRect && _clipRect.size.equals(Size::ZERO);
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    visitChildren(renderer, flags, onCamera && !isClippedAway && _resState == RES_READY);
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

}  // namespace engine

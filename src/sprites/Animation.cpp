#include "sprites/Animation.h"

#include "base/autoreleased.h"
#include "renderer/textures/TextureCache.h"

namespace engine {

AnimationFrame* AnimationFrame::create(SpriteFrame* frame, float delayUnits, const ValueMap& userInfo) {
    return autoreleased(new AnimationFrame(frame, delayUnits, userInfo));
}

AnimationFrame* AnimationFrame::clone() const {
    return create(_spriteFrame ? _spriteFrame->clone() : nullptr, _delayUnits, _userInfo);
}

Animation* Animation::create(const Vector<AnimationFrame*>& frames, float delayPerUnit, unsigned loops) {
    auto* animation = autoreleased(new Animation);
    animation->_delayPerUnit = delayPerUnit;
    animation->_loops = loops;
    animation->setFrames(frames);
    return animation;
}

Animation* Animation::createWithSpriteFrames(const std::vector<SpriteFrame*>& frames, float delay, unsigned loops) {
    Animation* animation = create({}, delay, loops);
    for (SpriteFrame* frame : frames) animation->addSpriteFrame(frame);
    return animation;
}

Animation* Animation::clone() const {
    Animation* copy = create(_frames, _delayPerUnit, _loops);
    copy->_restoreOriginalFrame = _restoreOriginalFrame;
    return copy;
}

void Animation::setFrames(Vector<AnimationFrame*> frames) {
    _frames.clear();
    _totalDelayUnits = 0;
    for (AnimationFrame* frame : frames) addFrame(frame);
}

void Animation::addFrame(AnimationFrame* frame) {
    _frames.pushBack(frame);
    _totalDelayUnits += frame->getDelayUnits();
}

void Animation::addSpriteFrame(SpriteFrame* frame) {
    addFrame(AnimationFrame::create(frame, 1));
}

void Animation::addSpriteFrameWithFile(const std::string& file) {
    Texture2D* texture = TextureCache::getInstance()->addImage(file);
    if (texture) addSpriteFrameWithTexture(texture, {{0, 0}, texture->getContentSize()});
}

void Animation::addSpriteFrameWithTexture(Texture2D* texture, const Rect& rect) {
    addSpriteFrame(SpriteFrame::createWithTexture(texture, rect));
}

}  // namespace engine

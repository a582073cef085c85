#include "animation/actions/keyFrameActions.h"

#include "animation/CAnimSet.h"
#include "animation/COneAnim.h"
#include "particles/ParticleSystem.h"
#include "scene/SiblingFollower.h"
#include "skeleton/SpineAnimation.h"
#include "sprites/animated/AdvanceSprite.h"

namespace engine::extension::keyFrames {

void reset(Node& node, bool visible, const Vec2& position, const Vec2& scale, float rotation) {
    node.setVisible(visible);
    node.setPosition(position);
    node.setScale(scale.x, scale.y);
    node.setRotation(rotation);
}

void setScale(Node& node, float x, float y) {
    node.setScale(x, y);
}

void setRotation(Node& node, float angle) {
    node.setRotation(angle);
}

void setOpacity(Node& node, uint8_t opacity) {
    node.setOpacity(opacity);
}

void setColor(Node& node, const Color3B& color) {
    node.setColor(color);
}

void setLocalZOrder(Node& node, int z) {
    // A follower stands among its set's siblings.
    const CAnimSet* set = dynamic_cast<SiblingFollower*>(&node) ? COneAnim::setOf(node) : nullptr;
    node.setLocalZOrder(set ? static_cast<int>(int64_t{z} + set->getLocalZOrder()) : z);
}

void showPicture(Node& node, const std::shared_ptr<const PartPicture>& picture) {
    if (auto* sprite = dynamic_cast<Sprite*>(&node)) picture->showOn(*sprite);
}

// --- What plays by itself ---

void resumeOrPause(Node& node, bool play) {
    play ? node.resume() : node.pause();
}

void switchParticles(Node& node, int mode) {
    auto* particles = dynamic_cast<ParticleSystem*>(&node);
    if (!particles) return;
    if (mode == 0 || mode == 3) return particles->stopSystem(mode == 3);
    mode == 1 ? particles->resumeSystem() : particles->resetSystem();
}

void playSkeleton(Node& node, const std::string& animation, bool loop) {
    if (auto* skeleton = dynamic_cast<spine::SpineAnimation*>(&node)) skeleton->setAnimation(0, animation, loop);
}

void playAdvance(Node& node, const std::string& animation, int loops, uint8_t blendMode) {
    auto* sprite = dynamic_cast<AdvanceSprite*>(&node);
    if (!sprite) return;
    sprite->playAnimation(animation, loops, {});
    applyBlendMode(*sprite, blendMode);
}

void playSet(Node& node, int mode) {
    auto* set = dynamic_cast<CAnimSet*>(&node);
    if (set && mode == 1) set->playAnim(false, false);
    if (set && mode == 0) set->pauseAnim();
}

// --- What the set hears ---

void reportKeyFrame(Node& node, const std::string& name) {
    if (CAnimSet* set = COneAnim::setOf(node)) set->onKeyFrame(name);
}

void reportActionEnd(Node& node) {
    COneAnim* part = COneAnim::of(node);
    if (part && part->isItsActionUnderWay()) part->onActionEnd();
}

void reportAnimEnd(Node& node) {
    const COneAnim* part = COneAnim::of(node);
    if (part && part->getAnimSet() && part->isItsActionUnderWay()) part->getAnimSet()->onAnimEnd();
}

}  // namespace engine::extension::keyFrames

#include "animation/nodes/PartContent.h"

#include <algorithm>
#include <utility>

#include "animation/CAnimSet.h"
#include "animation/nodes/CAniSprite.h"
#include "particles/ParticleSystem.h"
#include "skeleton/SpineAnimation.h"
#include "sprites/animated/AdvanceSprite.h"
#include "sprites/effects/ShaderSprite.h"

namespace engine::extension {

namespace {

template <typename T>
struct ContentOf : PartContent {
    explicit ContentOf(Node& part) : node(static_cast<T&>(part)) {}
    T& node;
};

struct SkeletonContent : ContentOf<spine::SpineAnimation> {
    using ContentOf::ContentOf;
    /// Else the action would start an animation that never moves.
    void start() override {
        if (std::exchange(isStopped, false)) node.resume();
    }
    void stop() override {
        node.gotoPause(0);
        isStopped = true;
    }
    void pause() override { node.gotoPause(0); }
    void resume() override { node.gotoPlay(0); }
    spine::SpineAnimation* skeleton() const override { return &node; }

    bool isStopped = false;
};

struct NestedSetContent : ContentOf<CAnimSet> {
    using ContentOf::ContentOf;
    void stop() override { node.stopAnim(); }
    void pause() override { node.pauseAnim(); }
    void resume() override { node.resumeAnim(); }
};

struct AdvanceContent : ContentOf<AdvanceSprite> {
    using ContentOf::ContentOf;
    void stop() override { node.stopAnimation(); }
};

struct ParticleContent : ContentOf<ParticleSystem> {
    using ContentOf::ContentOf;
    void stop() override { node.stopSystem(false); }
};

struct BrightContent : ContentOf<CAniSprite> {
    using ContentOf::ContentOf;
    void setLight(float level) override { node.setBrightness(level); }
};

struct GreyableContent : ContentOf<ShaderSprite> {
    using ContentOf::ContentOf;
    void setGrey(bool grey) override { node.setGrey(grey); }
    bool isGrey() const override { return node.isGrey(); }
};

struct LitContent : GreyableContent {
    using GreyableContent::GreyableContent;
    void setLight(float level) override { node.setLight(static_cast<int>(std::clamp(level, -1000.0f, 1000.0f))); }
};

}  // namespace

std::unique_ptr<PartContent> PartContent::of(Node& node, const PartDescription& part) {
    const bool hasShader = part.has(LOAD_SHADER_SPRITES);
    if (part.kind == PartKind::SKELETON) return std::make_unique<SkeletonContent>(node);
    if (part.kind == PartKind::NESTED_SET) return std::make_unique<NestedSetContent>(node);
    if (part.kind == PartKind::ADVANCE_SPRITE) return std::make_unique<AdvanceContent>(node);
    if (part.kind == PartKind::ANI_SPRITE) return std::make_unique<BrightContent>(node);
    if (isParticles(part.kind)) return std::make_unique<ParticleContent>(node);
    if (isPlainSprite(part.kind) && hasShader) return std::make_unique<LitContent>(node);
    if (part.kind == PartKind::SHADER_SPRITE && hasShader) return std::make_unique<GreyableContent>(node);
    return std::make_unique<PartContent>();
}

}  // namespace engine::extension

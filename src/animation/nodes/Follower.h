#pragma once

#include <type_traits>

#include "animation/CMultiAnimSet.h"
#include "animation/COneAnim.h"
#include "base/autoreleased.h"
#include "particles/ParticleSystemQuad.h"
#include "scene/SiblingFollower.h"
#include "sprites/effects/ShaderSprite.h"

namespace engine::extension {

/// The node of a part that stands beside its set rather than under it, so that it is sorted among the set's siblings.
/// It keeps its own values, and is drawn as though it stood in the set. Anywhere else it is a plain `Base`.
template <typename Base>
class Follower : public Base, public SiblingFollower {
public:
    static Follower* create() { return autoreleased(new Follower, &Follower::init); }
    // Each of these is for the bases that have such an initialiser.
    static Follower* create(const std::string& particleFile, bool textureFromFrame) {
        return autoreleased(new Follower,
                            [&](Follower& node) { return node.initWithFile(particleFile, textureFromFrame); });
    }
    static Follower* createWithTexture(Texture2D* texture, const Rect& rect, bool rotated = false) {
        return autoreleased(new Follower,
                            [&](Sprite& sprite) { return sprite.initWithTexture(texture, rect, rotated); });
    }
    static Follower* createWithSpriteFrame(SpriteFrame* frame) {
        return autoreleased(new Follower, [&](Sprite& sprite) { return sprite.initWithSpriteFrame(frame); });
    }

    const Mat4& getNodeToParentTransform() const override {
        const Mat4& own = Base::getNodeToParentTransform();
        const CAnimSet* set = getOwner();
        if (!set) return own;
        _transformWithSet = set->getNodeToParentTransform() * own;
        if constexpr (isParticleEffect) {
            // The set takes them along and scales them, but they fly the same way however it is turned.
            for (const int column : {0, 4}) {
                _transformWithSet.m[column] = own.m[column] * set->getScaleX();
                _transformWithSet.m[column + 1] = own.m[column + 1] * set->getScaleY();
            }
        }
        return _transformWithSet;
    }

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override {
        const CAnimSet* set = getOwner();
        if (set ? !set->isVisible() : isLeftBehind()) return;
        Base::visit(renderer, parentTransform, parentFlags);
        // It doesn't hear when the set moves.
        if (set) this->markTransformDirty();
    }

    void updateDisplayedOpacity(uint8_t parentOpacity) override {
        const CAnimSet* set = getOwner();
        const bool cascades = set && set->isCascadeOpacityEnabled();
        Base::updateDisplayedOpacity(cascades ? set->getDisplayedOpacity() : parentOpacity);
    }
    void updateDisplayedColor(const Color3B& parentColor) override {
        const CAnimSet* set = getOwner();
        const bool cascades = set && set->isCascadeColorEnabled();
        Base::updateDisplayedColor(cascades ? set->getDisplayedColor() : parentColor);
    }

    /// Particles don't turn once they have a set.
    void setRotation(float angle) override {
        if (!isParticleEffect || !getOwner()) Base::setRotation(angle);
    }

private:
    static constexpr bool isParticleEffect = std::is_base_of_v<ParticleSystem, Base>;

    /// The set that it stands beside.
    const CAnimSet* getOwner() const {
        const CAnimSet* set = COneAnim::setOf(*this);
        return set && set->getParent() == this->getParent() ? set : nullptr;
    }

    /// Its set alone was taken away.
    bool isLeftBehind() const {
        const auto* set = dynamic_cast<const CMultiAnimSet*>(COneAnim::setOf(*this));
        return set && !set->getParent();
    }

    mutable Mat4 _transformWithSet;
};

using CBroSprite = Follower<Sprite>;
using CBroShaderSprite = Follower<ShaderSprite>;
using CBroPartSysQuad = Follower<ParticleSystemQuad>;

}  // namespace engine::extension

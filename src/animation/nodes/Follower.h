#pragma once

#include <type_traits>

#include "animation/CAnimSet.h"
#include "animation/COneAnim.h"
#include "base/autoreleased.h"
#include "particles/ParticleSystemQuad.h"
#include "scene/SiblingFollower.h"
#include "sprites/effects/ShaderSprite.h"

namespace engine::extension {

/// What all followers have, whatever they show.
class FollowerBase : public SiblingFollower {
public:
    /// A node outside the scene that has the follower's values as they were given, without the set's.
    Node& getOwnValues() const { return *_own; }

protected:
    RefPtr<Node> _own = Node::create();
};

/// The node of a part that stands beside its set rather than under it, so that it is sorted among the set's siblings.
/// Each value that it is given is combined with the set's as that is then. Without a set it is a plain `Base`.
template <typename Base>
class Follower : public Base, public FollowerBase {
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

    using Base::setPosition;
    void setPosition(float x, float y) override {
        _own->setPosition(x, y);
        const Vec2 origin = getOwner() ? getOwner()->getPosition() : Vec2();
        Base::setPosition(origin.x + x, origin.y + y);
    }
    /// Moves take their start from `getPosition3D`, which has the set's position in it already.
    void setPosition3D(const Vec3& position) override {
        const Vec2 origin = getOwner() ? getOwner()->getPosition() : Vec2();
        Base::setPosition3D(position - Vec3(origin.x, origin.y, 0));
    }

    void setScaleX(float scale) override {
        _own->setScaleX(scale);
        Base::setScaleX(scale * ownerScale().x);
    }
    void setScaleY(float scale) override {
        _own->setScaleY(scale);
        Base::setScaleY(scale * ownerScale().y);
    }
    void setScale(float scale) override {
        _own->setScale(scale);
        Base::setScale(scale * ownerScale().x);
    }
    void setScale(float x, float y) override {
        _own->setScale(x, y);
        Base::setScale(x * ownerScale().x, y * ownerScale().y);
    }

    /// Particles don't turn once they have a set.
    void setRotation(float angle) override {
        if (getOwner() && std::is_base_of_v<ParticleSystem, Base>) return;
        _own->setRotation(angle);
        Base::setRotation(getOwner() ? angle + getOwner()->getRotation() : angle);
    }

    void setLocalZOrder(int z) override {
        int64_t combined = z;
        if (getOwner()) combined += int64_t{getOwner()->getLocalZOrder()} + COneAnim::of(*this)->getBaseZOrder();
        Base::setLocalZOrder(static_cast<int>(combined));
    }

    void setVisible(bool visible) override { Base::setVisible(visible && (!getOwner() || getOwner()->isVisible())); }

    void setOpacity(uint8_t opacity) override {
        _own->setOpacity(opacity);
        const bool cascades = getOwner() && getOwner()->isCascadeOpacityEnabled();
        Base::setOpacity(cascades ? scaled(opacity, getOwner()->getOpacity()) : opacity);
    }

    void setColor(const Color3B& color) override {
        _own->setColor(color);
        if (!getOwner() || !getOwner()->isCascadeColorEnabled()) return Base::setColor(color);
        const Color3B& by = getOwner()->getColor();
        Base::setColor({scaled(color.r, by.r), scaled(color.g, by.g), scaled(color.b, by.b)});
    }

private:
    static uint8_t scaled(uint8_t value, uint8_t by) { return static_cast<uint8_t>(value * by / 255); }

    const CAnimSet* getOwner() const { return COneAnim::setOf(*this); }
    Vec2 ownerScale() const { return getOwner() ? Vec2(getOwner()->getScaleX(), getOwner()->getScaleY()) : Vec2(1, 1); }
};

using CBroSprite = Follower<Sprite>;
using CBroShaderSprite = Follower<ShaderSprite>;
using CBroPartSysQuad = Follower<ParticleSystemQuad>;

}  // namespace engine::extension

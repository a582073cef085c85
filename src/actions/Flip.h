#pragma once

#include "actions/ActionInstant.h"
#include "sprites/Sprite.h"

namespace engine {

/// Mirrors a sprite, or turns it back; leaves other nodes alone.
template <void (Sprite::*Set)(bool)>
class Flip : public ActionInstant {
public:
    static Flip* create(bool flip) { return makeAction<Flip>(flip); }
    explicit Flip(bool flip) : _flip(flip) {}

    Flip* clone() const override { return create(_flip); }
    Flip* reverse() const override { return create(!_flip); }
    void update(float) override {
        if (auto* sprite = dynamic_cast<Sprite*>(_target)) (sprite->*Set)(_flip);
    }

private:
    bool _flip;
};

using FlipX = Flip<&Sprite::setFlippedX>;
using FlipY = Flip<&Sprite::setFlippedY>;

}  // namespace engine

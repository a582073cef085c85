#include "sprites/animated/AdvanceSpriteAnimation.h"

#include <algorithm>

namespace engine::extension {

bool AdvanceSpriteAnimation::addFrame(AdvanceSpriteFrame frame, int steps) {
    const int room = maxSteps - getFrameCount();
    if (room == 0) return false;
    if (Texture2D* texture = frame.spriteFrame->getTexture()) {
        texture->setTextureType(Texture2D::TextureType::ADVANCE_SPRITE);
    }
    _ends.push_back(getFrameCount() + std::clamp(steps, 1, room));
    _frames.push_back(std::move(frame));
    return steps <= room;
}

const AdvanceSpriteFrame* AdvanceSpriteAnimation::getFrame(int step) const {
    if (step < 0 || step >= getFrameCount()) return nullptr;
    return &_frames[std::ranges::upper_bound(_ends, step) - _ends.begin()];
}

}  // namespace engine::extension

#pragma once

#include <string>
#include <vector>

#include "base/RefPtr.h"
#include "math/Vec2.h"
#include "sprites/SpriteFrame.h"

namespace engine::extension {

struct AdvanceSpriteFrame {
    RefPtr<SpriteFrame> spriteFrame;
    /// Moves the picture, in points.
    Vec2 offset = {};
    /// Shown even while a sprite catches up, and told to the script with its description.
    bool isKeyFrame = false;
    bool isVisible = true;
    std::string description = {};
};

/// A row of steps, each of which shows a frame. A frame that lasts for several steps is kept once.
class AdvanceSpriteAnimation {
public:
    static constexpr int defaultFramesPerSecond = 8;
    static constexpr int maxSteps = 65536;

    /// False when the animation ends before all the steps are in it.
    bool addFrame(AdvanceSpriteFrame frame, int steps = 1);
    /// In steps.
    int getFrameCount() const { return _ends.empty() ? 0 : _ends.back(); }
    /// Null for a step that it doesn't have.
    const AdvanceSpriteFrame* getFrame(int step) const;

    int framesPerSecond = defaultFramesPerSecond;
    bool flipX = false;
    bool flipY = false;

private:
    std::vector<AdvanceSpriteFrame> _frames;
    std::vector<int> _ends;  // The first step after each frame.
};

}  // namespace engine::extension

#pragma once

#include "postprocess/CustomEffect.h"
#include "postprocess/screenPrograms.h"

namespace engine {

/// Smears the picture towards a point, the more the farther from it: the look of speed.
class CamRadialBlur : public CustomEffect {
public:
    /// The centre is in fractions of the picture.
    bool setup(uint16_t cameraMask, const Vec2& center, float sampleDistance, float sampleStrength) {
        if (!setProgramState(_programState ? _programState.get() : createRadialBlurState(), cameraMask)) return false;
        _programState->setUniformFloat("u_sampleDist", sampleDistance);
        _programState->setUniformFloat("u_sampleStrength", sampleStrength);
        _programState->setUniformVec2("u_center", center);
        return true;
    }
};

}  // namespace engine

#pragma once

#include <cstdint>

#include "postprocess/PostProcess.h"
#include "scene/Camera.h"

namespace engine {

/// Draws the picture of some cameras through a program.
class CustomEffect : public PostProcess {
public:
    bool setProgramState(GLProgramState* state, uint16_t cameraMask) {
        _programState = state;
        _cameraMask = cameraMask;
        return isUsable();
    }
    bool prepare(const Camera& camera) const override { return _cameraMask & camera.getCameraFlag(); }

private:
    uint16_t _cameraMask = 0;
};

}  // namespace engine

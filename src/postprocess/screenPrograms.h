#pragma once

#include <cstddef>

namespace engine {

class GLProgramState;

// The programs of the screen effects. Each call gives a state of its own, or null when the program can't be built.

/// "Shader3DFullScreen": the picture times "u_color".
GLProgramState* createCopyState();
/// One direction of a Gaussian blur with so many entries in "u_offsetsWeights".
GLProgramState* createBlurState(size_t count);
GLProgramState* createRefractionState();
GLProgramState* createRadialBlurState();
GLProgramState* createAntiAliasingState();

}  // namespace engine

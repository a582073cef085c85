#pragma once

#include <array>

#include "math/Size.h"
#include "math/Vec2.h"
#include "postprocess/FboTexture.h"
#include "postprocess/PostProcess.h"

namespace engine {

/// Makes things glow: the commands handed to it are drawn once more into a small texture, which is blurred and added
/// to the picture. It needs no finished picture for that.
class Bloom : public PostProcess {
public:
    /// The glow has 1 / (2 + 2 x downScale) of the picture's size; a radius of 100 is a quarter of its longer side.
    bool setup(unsigned downScale, float radius, float sigma, float amount);
    /// The taps of a Gaussian blur on one side, merged in pairs, as offset in texels and weight; the first is the
    /// centre. Those too faint to see are left out.
    static std::vector<Vec2> computeOffsetsAndWeights(int count, float sigma);

    /// For what hides the glow behind it: drawn before the others, black and writing depth.
    void addMaskCommand(RenderCommand* command) { _maskCommands.push_back(command); }
    void forgetCommands() override;

    void renderGlowPass(Renderer* renderer);
    /// Adds the glow of the last pass, if it had any, to what is bound.
    void addGlow(Renderer* renderer);
    bool hasGlow() const { return _hasGlow; }

private:
    bool fitToView();
    bool makeTextures(const Size& size);
    void blur(Renderer* renderer, int pass);

    unsigned _downScale = 0;
    float _radius = 0;
    float _sigma = 1;
    float _amount = 1;
    std::vector<Vec2> _offsetsWeights;  // the blur's program reads them from here
    std::vector<RenderCommand*> _maskCommands;
    RefPtr<GLProgramState> _copyState;
    std::array<RefPtr<FboTexture>, 3> _textures;  // the glow as drawn, blurred upright, and blurred both ways
    Size _texturesSize;                           // in points
    Size _fittedTo;                               // the visible size, in points and
    Size _fittedFrame;                            // the window's, in pixels
    bool _hasGlow = false;
};

}  // namespace engine

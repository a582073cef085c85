#pragma once

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "math/BlendFunc.h"
#include "math/Color.h"
#include "renderer/targets/FrameBuffer.h"

namespace engine {

class GLProgramState;
class Renderer;
class Texture2D;

/// A picture that is drawn off the screen, and then through any program over the whole viewport.
class FboTexture : public Ref {
public:
    /// Null when there can be no such texture.
    static FboTexture* create(int width, int height, bool depthStencil = false);
    /// The size is in points. The picture before, if any, goes.
    bool init(int width, int height, bool depthStencil);
    bool initWithPixels(unsigned width, unsigned height, bool depthStencil);
    ~FboTexture() override;

    bool hasSizeInPixels(unsigned width, unsigned height) const;
    Texture2D* getTexture() const;

    // --- Drawing into it; the pairs don't nest ---
    void beginWithClear(bool clear, const Color4F& color = {0, 0, 0, 0});
    void end();
    /// While set, the viewport between the two is the whole texture.
    void setAdjustViewport(bool adjust) { _adjustViewport = adjust; }

    // --- Showing it ---
    /// The program gets "a_position" in clip space, "a_texCoord", the picture as "CC_Texture0" and white as "u_color".
    void setGLProgramState(GLProgramState* state);
    void setFlipY(bool flip);
    void setBlendFunc(const BlendFunc& blendFunc) { _blendFunc = blendFunc; }
    /// At once, onto what is bound, without regard to depth. Nothing without a program.
    void draw(Renderer* renderer);

private:
    RefPtr<experimental::FrameBuffer> _frameBuffer;
    RefPtr<GLProgramState> _programState;
    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    int _savedViewport[4] = {};
    bool _adjustViewport = false;
};

}  // namespace engine

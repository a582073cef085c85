#pragma once

#include <cstdint>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "math/Color.h"
#include "renderer/targets/RenderTargetBase.h"
#include "renderer/targets/RenderTargetDepthStencil.h"

namespace engine {
class GLView;
}

namespace engine::experimental {

/// A place to draw off the screen. It needs a render target for colours or for depths; beside colours it may have depth
/// and stencil. Cameras that draw into frame buffers do so in the order of the ids, before all others.
class FrameBuffer : public Ref {
public:
    static FrameBuffer* create(uint8_t id, unsigned width, unsigned height);
    /// The window's own, which nothing can be attached to. It lives while somebody holds it. Null without a view.
    static FrameBuffer* getOrCreateDefaultFBO(const GLView* view);
    ~FrameBuffer() override;

    uint8_t getId() const { return _id; }
    // In pixels; targets have the same size.
    unsigned getWidth() const { return _width; }
    unsigned getHeight() const { return _height; }
    bool isDefaultFBO() const { return _isDefault; }

    /// False when it doesn't fit; then the former one stays.
    bool attachRenderTarget(RenderTargetBase* target);
    RenderTargetBase* getRenderTarget() const { return _renderTarget; }
    /// Null takes it away.
    void attachDepthStencilTarget(RenderTargetDepthStencil* target);
    RenderTargetDepthStencil* getDepthStencilTarget() const { return _depthStencilTarget; }

    /// Draws go here until restoreFBO; such pairs may nest. Returns the GL name of the frame buffer that was bound.
    unsigned applyFBO();
    void restoreFBO();
    static void bindFBO(unsigned name);

    void setClearColor(const Color4F& color) { _clearColor = color; }
    /// Clears colours, and depth and stencil if it has them. `apply` is for a frame buffer that isn't bound.
    void clearFBO(bool apply);

private:
    FrameBuffer(uint8_t id, unsigned width, unsigned height) : _id(id), _width(width), _height(height) {}
    bool fits(const RenderTargetBase& target) const;
    bool drawsDepthsAlone() const;
    bool attachDepthTextureNow();
    void attachTargets();
    void attachDepthStencil();

    unsigned _name = 0;
    std::vector<unsigned> _previousBindings;
    uint8_t _id;
    bool _isDefault = false;
    bool _attachPending = true;  // GL doesn't know the targets yet
    unsigned _width;
    unsigned _height;
    Color4F _clearColor{0, 0, 0, 1};
    RefPtr<RenderTargetBase> _renderTarget;
    RefPtr<RenderTargetDepthStencil> _depthStencilTarget;
};

}  // namespace engine::experimental

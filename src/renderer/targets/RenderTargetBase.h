#pragma once

#include "base/Ref.h"

namespace engine {
class Texture2D;
}

namespace engine::experimental {

/// What a frame buffer draws into. Several frame buffers may share one.
class RenderTargetBase : public Ref {
public:
    enum class Type { RENDER_BUFFER, TEXTURE, DEPTH_TEXTURE };

    virtual Texture2D* getTexture() const { return nullptr; }
    /// The GL name of a render buffer, or 0.
    virtual unsigned getBuffer() const { return 0; }

    Type getType() const { return _type; }
    // In pixels.
    unsigned getWidth() const { return _width; }
    unsigned getHeight() const { return _height; }

protected:
    RenderTargetBase(Type type, unsigned width, unsigned height) : _type(type), _width(width), _height(height) {}

private:
    Type _type;
    unsigned _width;
    unsigned _height;
};

}  // namespace engine::experimental

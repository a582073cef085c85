#pragma once

#include <cstddef>
#include <span>

#include "base/RefPtr.h"
#include "effect/drawing/EffectShaderCache.h"
#include "renderer/programs/GLProgram.h"

namespace engine {

class CEmitterRes;
class EffectTexture;

/// A program of the effects, and the steps around a draw with it.
class EffectProgram {
public:
    /// One field of a vertex: floats, or the four bytes of a colour.
    struct Attribute {
        unsigned location;
        int size;
        size_t offset;
        bool isColor = false;
    };

    EffectProgram(EffectShaderCache::Family family, uint32_t key);
    explicit operator bool() const { return _program; }

    /// Sets all that the emitter is drawn with. Effects show both faces and write no depth.
    void begin(const CEmitterRes& emitter, const Mat4& view, const Mat4& viewProjection) const;
    /// Binds the buffer and points the attributes at it.
    static void useVertices(unsigned buffer, int stride, std::span<const Attribute> attributes);
    /// Counts the draw and puts the state back.
    static void end(size_t vertexCount);

private:
    RefPtr<GLProgram> _program;
    int _viewLocation = -1;
    int _viewProjectionLocation = -1;
    int _parametersLocation = -1;
};

}  // namespace engine

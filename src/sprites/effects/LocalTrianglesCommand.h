#pragma once

#include "renderer/GLStateCache.h"
#include "renderer/commands/TrianglesCommand.h"
#include "renderer/programs/GLProgramState.h"

namespace engine {

/// Triangles that reach their program in the node's own space, for programs that place them themselves. Each is a draw
/// of its own.
class LocalTrianglesCommand : public TrianglesCommand {
public:
    LocalTrianglesCommand() { skipBatching = true; }

    void init(float order, unsigned texture, GLProgramState* state, const BlendFunc& blend, const Triangles& triangles,
              const Mat4& modelView, uint32_t flags) {
        _nodeModelView = modelView;
        TrianglesCommand::init(order, texture, state, blend, triangles, Mat4::IDENTITY, flags);
    }
    void useMaterial() override {
        GLStateCache::bindTexture2D(_textureID);
        GLStateCache::blendFunc(_blend.src, _blend.dst);
        if (_programState) _programState->apply(_nodeModelView);
    }

private:
    Mat4 _nodeModelView;
};

}  // namespace engine

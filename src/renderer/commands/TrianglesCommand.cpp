#include "renderer/commands/TrianglesCommand.h"

#include <xxhash.h>

#include "base/log.h"
#include "renderer/GLStateCache.h"
#include "renderer/programs/GLProgramState.h"

namespace engine {

void TrianglesCommand::init(float order, unsigned texture, GLProgramState* state, const BlendFunc& blend,
                            const Triangles& triangles, const Mat4& modelView, uint32_t flags) {
    RenderCommand::init(order, modelView, flags);
    if (!isUpToDate(triangles)) setTriangles(triangles, modelView);
    if (_keepsCopies) copyTriangles();
    if (_textureID == texture && _programState == state && _blend == blend) return;
    _textureID = texture;
    _programState = state;
    _blend = blend;
    _materialID = makeMaterialID();
}

void TrianglesCommand::initWithOwnedCopy(float order, unsigned texture, GLProgramState* state, const BlendFunc& blend,
                                         const Triangles& triangles, const Mat4& modelView, uint32_t flags) {
    init(order, texture, state, blend, triangles, modelView, flags);
    if (!_keepsCopies) copyTriangles();
}

uint32_t TrianglesCommand::makeMaterialID() const {
    const uint32_t parts[] = {_textureID, _blend.src, _blend.dst,
                              _programState ? static_cast<uint32_t>(_programState->getObjectId()) : 0};
    return XXH32(parts, sizeof parts, 0);
}

void TrianglesCommand::setTriangles(const Triangles& triangles, const Mat4& modelView) {
    const bool resized = triangles.vertCount != _triangles.vertCount || !_triangles.verts;
    _triangles = triangles;
    if (triangles.indexCount % 3 != 0) {
        _triangles.indexCount = triangles.indexCount / 3 * 3;
        logDebugError("Resize indexCount from %d to %d, size must be multiple times of 3", triangles.indexCount,
                      _triangles.indexCount);
    }
    if (!_worldSpace) {
        _modelView = modelView;
        return;
    }
    if (_transformChanged) _modelView = modelView;
    if (resized || triangles.verticesChanged || _transformChanged) {
        _ownVertices.resize(triangles.vertCount);
        transformVertices(_ownVertices.data(), triangles.verts, triangles.vertCount, modelView);
    }
    _transformChanged = false;
    _triangles.verts = _ownVertices.data();
}

void TrianglesCommand::copyTriangles() {
    if (!_triangles.isQuads()) {
        _ownIndices.assign(_triangles.indices, _triangles.indices + _triangles.indexCount);
        _triangles.indices = _ownIndices.data();
    }
    if (_worldSpace) return;
    _ownVertices.assign(_triangles.verts, _triangles.verts + _triangles.vertCount);
    _triangles.verts = _ownVertices.data();
}

void TrianglesCommand::setWorldSpace(bool worldSpace) {
    if (_worldSpace == worldSpace) return;
    _worldSpace = worldSpace;
    _ownVertices = {};
    _triangles.verts = nullptr;
    _transformChanged = true;
}

void TrianglesCommand::useMaterial() {
    GLStateCache::bindTexture2D(_textureID);
    GLStateCache::blendFunc(_blend.src, _blend.dst);
    if (_programState) _programState->apply(_modelView);
}

}  // namespace engine

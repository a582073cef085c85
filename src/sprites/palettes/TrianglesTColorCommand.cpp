#include "sprites/palettes/TrianglesTColorCommand.h"

#include <xxhash.h>

#include <algorithm>

#include "renderer/GLStateCache.h"
#include "renderer/programs/GLProgramState.h"
#include "sprites/palettes/TColorTransform.h"

namespace engine {

void TrianglesTColorCommand::init(float order, unsigned texture, unsigned mask, GLProgramState* state,
                                  const BlendFunc& blend, const Triangles& triangles, const Mat4& modelView,
                                  uint32_t flags) {
    // The base makes the material anew only when something that it knows has changed.
    if (mask != _maskID) _programState = nullptr;
    _maskID = mask;
    TrianglesCommand::init(order, texture, state, blend, triangles, modelView, flags);
}

uint32_t TrianglesTColorCommand::makeMaterialID() const {
    const uint32_t parts[] = {TrianglesCommand::makeMaterialID(), _maskID};
    return XXH32(parts, sizeof parts, 0);
}

void TrianglesTColorCommand::useMaterial() {
    if (!_programState) return;
    static const std::string usesMask = "u_USE_T_Color";
    _programState->setUniformInt(usesMask, _maskID != 0);
    GLStateCache::bindTexture2DN(1, _maskID != 0 ? _maskID : _textureID);
    TrianglesCommand::useMaterial();
}

/// Turns a texel of the mask into the weights of the red, green and blue region and of the unchanged colour, which the
/// mask marks yellow.
static Mat4 maskDecoding() {
    static constexpr float columns[] = {0, -1, 0, 1, -1, 0, 0, 1, -1, -1, 1, 1, 1, 1, 0, -1};
    Mat4 matrix;
    std::ranges::copy(columns, matrix.m);
    return matrix;
}

void TrianglesTColorCommand::setColorTransform(GLProgramState& state, const TColorTransform& transform) {
    const Mat4 decoding = maskDecoding();
    state.setUniformMat4("u_T_ColorR", transform.matrixR * decoding);
    state.setUniformMat4("u_T_ColorG", transform.matrixG * decoding);
    state.setUniformMat4("u_T_ColorB", transform.matrixB * decoding);
}

void TrianglesTColorCommand::setMode(GLProgramState& state, Mode mode) {
    state.setUniformInt("u_MODE", mode);
}

void TrianglesTColorCommand::setBloom(GLProgramState& state, float strength) {
    state.setUniformFloat("u_Bloom", strength);
}

}  // namespace engine

#include "renderer/commands/TriangleBatch.h"

#include <algorithm>
#include <cstring>

#include "base/Configuration.h"
#include "base/log.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/buffers/vertexLayout.h"
#include "renderer/commands/TrianglesCommand.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/programs/GLProgram.h"

namespace engine {

// Meshes whose triangles share their vertices have more indices than as many vertices in quads.
static constexpr int indexCapacity = 2 * maxBatchIndices;

TriangleBatch::TriangleBatch()
    : _vertices(std::make_unique_for_overwrite<TexturedVertex[]>(maxBatchVertices)),
      _indices(std::make_unique_for_overwrite<uint16_t[]>(indexCapacity)) {
    _runs.reserve(512);
}

TriangleBatch::~TriangleBatch() {
    if (!_vertexBuffer) return;
    for (const unsigned buffer : {_vertexBuffer, _indexBuffer, _quadIndexBuffer}) glDeleteBuffers(1, &buffer);
    if (_vertexArray) GLStateCache::deleteVAO(_vertexArray);
}

void TriangleBatch::setup() {
    if (_vertexBuffer) return;
    for (unsigned* buffer : {&_vertexBuffer, &_indexBuffer, &_quadIndexBuffer}) glGenBuffers(1, buffer);
    if (Configuration::getInstance()->supportsShareableVAO()) {
        glGenVertexArrays(1, &_vertexArray);
        GLStateCache::bindVAO(_vertexArray);
        glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
        for (unsigned slot = 0; slot < 3; ++slot) glEnableVertexAttribArray(slot);
        setTexturedVertexPointers();
        GLStateCache::bindVAO(0);
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _quadIndexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, maxBatchIndices * sizeof(uint16_t), quadIndices(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    checkGLError();
}

// --- Filling a batch ---

void TriangleBatch::add(TrianglesCommand* command) {
    const Triangles& triangles = command->getTriangles();
    const int vertexCount = triangles.vertCount, indexCount = triangles.indexCount;
    if (vertexCount <= 0 || indexCount <= 0) return;
    if (vertexCount > maxBatchVertices || indexCount > maxBatchIndices) return addInParts(command);
    if (_vertexCount + vertexCount > maxBatchVertices || _indexCount + indexCount > indexCapacity) flushFull();
    append(command, 0, vertexCount, indexCount);
}

void TriangleBatch::addInParts(TrianglesCommand* command) {
    const Triangles& triangles = command->getTriangles();
    if (!triangles.isQuads()) {
        log("Warning: %d vertices and %d indices are too many for one draw, and only quads can be split",
            triangles.vertCount, triangles.indexCount);
        return;
    }
    for (int first = 0; first < triangles.vertCount; first += maxBatchVertices) {
        const int count = std::min(triangles.vertCount - first, maxBatchVertices);
        flush();
        append(command, first, count, count / 4 * 6);
    }
}

void TriangleBatch::append(TrianglesCommand* command, int firstVertex, int vertexCount, int indexCount) {
    const Triangles& triangles = command->getTriangles();
    const TexturedVertex* from = triangles.verts + firstVertex;
    TexturedVertex* to = &_vertices[_vertexCount];
    if (!command->isWorldSpace()) {
        transformVertices(to, from, vertexCount, command->getModelView());
    } else if (vertexCount == 4) {
        // Nearly all are quads, and a copy of known size needs no call.
        std::memcpy(static_cast<void*>(to), from, sizeof(TexturedQuad));
    } else {
        std::memcpy(static_cast<void*>(to), from, vertexCount * sizeof(TexturedVertex));
    }
    if (!_onlyQuads || !triangles.isQuads()) appendIndices(triangles, indexCount);

    const uint32_t material = command->getMaterialID();
    if (_joinable && !command->skipBatching && material == _lastMaterial) {
        _runs.back().indexCount += indexCount;
    } else {
        _runs.push_back({command, _indexCount, indexCount});
    }
    _joinable = !command->skipBatching;
    _lastMaterial = material;
    _vertexCount += vertexCount;
    _indexCount += indexCount;
}

void TriangleBatch::appendIndices(const Triangles& triangles, int indexCount) {
    // What came before has been drawn from the indices on the card until now.
    if (_onlyQuads) std::copy_n(quadIndices(), _indexCount, _indices.get());
    _onlyQuads = false;
    uint16_t* to = &_indices[_indexCount];
    for (int i = 0; i < indexCount; ++i) to[i] = static_cast<uint16_t>(triangles.indices[i] + _vertexCount);
}

void TriangleBatch::clear() {
    _vertexCount = _indexCount = 0;
    _onlyQuads = true;
    _joinable = false;
    _runs.clear();
}

// --- Drawing it ---

void TriangleBatch::upload() {
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, _vertexCount * static_cast<ptrdiff_t>(sizeof(TexturedVertex)), _vertices.get(),
                 GL_STREAM_DRAW);
    if (_vertexArray) {
        GLStateCache::bindVAO(_vertexArray);
    } else {
        GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION_COLOR_TEX_COORD);
        setTexturedVertexPointers();
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _onlyQuads ? _quadIndexBuffer : _indexBuffer);
    if (_onlyQuads) return;
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, _indexCount * static_cast<ptrdiff_t>(sizeof(uint16_t)), _indices.get(),
                 GL_STREAM_DRAW);
}

void TriangleBatch::unbind() {
    if (_vertexArray) GLStateCache::bindVAO(0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

void TriangleBatch::flush() {
    if (_runs.empty()) return;
    upload();
    for (const Run& run : _runs) {
        run.command->useMaterial();
        glDrawElements(GL_TRIANGLES, run.indexCount, GL_UNSIGNED_SHORT,
                       reinterpret_cast<const void*>(run.firstIndex * sizeof(uint16_t)));
        Renderer::getCurrent()->countDraw(run.indexCount);
    }
    unbind();
    clear();
}

void TriangleBatch::flushFull() {
    flush();
    // Drivers hold work back until the frame ends. Told now, the card draws this batch while we fill the next.
    glFlush();
}

}  // namespace engine

#include "renderer/TriangleBatch.h"

#include <algorithm>
#include <cstddef>
#include <cstring>

#include "base/Configuration.h"
#include "base/log.h"
#include "renderer/GLProgram.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/TrianglesCommand.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/vertexLayout.h"

namespace engine {

TriangleBatch::TriangleBatch()
    : _vertices(std::make_unique_for_overwrite<TexturedVertex[]>(maxBatchVertices)),
      _indices(std::make_unique_for_overwrite<uint16_t[]>(maxBatchIndices)) {
    _waiting.reserve(1024);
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

void TriangleBatch::clear() {
    _waiting.clear();
    _vertexCount = _indexCount = 0;
    _onlyQuads = true;
}

void TriangleBatch::add(TrianglesCommand* command) {
    const Triangles& triangles = command->getTriangles();
    if (triangles.indexCount <= 0 || triangles.vertCount <= 0) return;
    if (triangles.vertCount > maxBatchVertices || triangles.indexCount > maxBatchIndices) {
        flush();
        drawInParts(command);
        return;
    }
    if (_vertexCount + triangles.vertCount > maxBatchVertices || _indexCount + triangles.indexCount > maxBatchIndices) {
        flush();
    }
    _waiting.push_back(command);
    _vertexCount += triangles.vertCount;
    _indexCount += triangles.indexCount;
    _onlyQuads = _onlyQuads && triangles.isQuads();
}

void TriangleBatch::fillVertices(const TrianglesCommand& command, int firstVertex, int count, TexturedVertex* to) {
    const TexturedVertex* from = command.getTriangles().verts + firstVertex;
    if (command.isWorldSpace()) {
        std::memcpy(static_cast<void*>(to), from, count * sizeof(TexturedVertex));
    } else {
        transformVertices(to, from, count, command.getModelView());
    }
}

/// Copies what waits into the batch and finds the commands that share a draw.
void TriangleBatch::fillRuns() {
    _runs.clear();
    int vertexCount = 0, indexCount = 0;
    uint32_t material = 0;
    bool joinable = false;
    for (TrianglesCommand* command : _waiting) {
        const Triangles& triangles = command->getTriangles();
        fillVertices(*command, 0, triangles.vertCount, &_vertices[vertexCount]);
        if (!_onlyQuads) {
            uint16_t* to = &_indices[indexCount];
            for (int i = 0; i < triangles.indexCount; ++i) {
                to[i] = static_cast<uint16_t>(triangles.indices[i] + vertexCount);
            }
        }
        const uint32_t id = command->getMaterialID();
        if (joinable && !command->skipBatching && id == material) {
            _runs.back().indexCount += triangles.indexCount;
        } else {
            _runs.push_back({command, indexCount, triangles.indexCount});
        }
        material = id;
        joinable = !command->skipBatching;
        vertexCount += triangles.vertCount;
        indexCount += triangles.indexCount;
    }
}

void TriangleBatch::upload(int vertexCount) {
    if (_vertexArray) {
        GLStateCache::bindVAO(_vertexArray);
        glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    } else {
        glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
        GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION_COLOR_TEX_COORD);
        setTexturedVertexPointers();
    }
    glBufferData(GL_ARRAY_BUFFER, vertexCount * static_cast<ptrdiff_t>(sizeof(TexturedVertex)), _vertices.get(),
                 GL_STREAM_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _onlyQuads ? _quadIndexBuffer : _indexBuffer);
    if (!_onlyQuads) {
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, _indexCount * static_cast<ptrdiff_t>(sizeof(uint16_t)), _indices.get(),
                     GL_STREAM_DRAW);
    }
}

void TriangleBatch::drawRun(const Run& run) {
    run.command->useMaterial();
    glDrawElements(GL_TRIANGLES, run.indexCount, GL_UNSIGNED_SHORT,
                   reinterpret_cast<const void*>(run.firstIndex * sizeof(uint16_t)));
    Renderer::getCurrent()->countDraw(run.indexCount);
}

void TriangleBatch::unbind() {
    if (_vertexArray) GLStateCache::bindVAO(0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

void TriangleBatch::flush() {
    if (_waiting.empty()) return;
    fillRuns();
    upload(_vertexCount);
    for (const Run& run : _runs) drawRun(run);
    unbind();
    clear();
}

void TriangleBatch::drawInParts(TrianglesCommand* command) {
    const Triangles& triangles = command->getTriangles();
    if (!triangles.isQuads()) {
        log("Warning: %d vertices and %d indices are too many for one draw, and only quads can be split",
            triangles.vertCount, triangles.indexCount);
        return;
    }
    for (int first = 0; first < triangles.vertCount; first += maxBatchVertices) {
        const int count = std::min(triangles.vertCount - first, maxBatchVertices);
        fillVertices(*command, first, count, _vertices.get());
        upload(count);
        drawRun({command, 0, count / 4 * 6});
    }
    unbind();
}

}  // namespace engine

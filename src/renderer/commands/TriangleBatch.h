#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "renderer/commands/Triangles.h"

namespace engine {

class TrianglesCommand;

/// Draws runs of triangles commands with as few GL calls as their order allows: the vertices of all go to the card in
/// one piece, and neighbours with one material share a draw. As long as only quads wait, the indices are on the card
/// already.
class TriangleBatch {
public:
    TriangleBatch();
    ~TriangleBatch();
    /// Makes the GL objects.
    void setup();

    /// The command is drawn by the next flush. One that is larger than a batch is drawn in parts, if it is of quads.
    void add(TrianglesCommand* command);
    void flush();
    /// Drops what waits.
    void clear();

private:
    struct Run {
        TrianglesCommand* command;
        int firstIndex;
        int indexCount;
    };

    void addInParts(TrianglesCommand* command);
    void append(TrianglesCommand* command, int firstVertex, int vertexCount, int indexCount);
    void appendIndices(const Triangles& triangles, int indexCount);
    void flushFull();
    void upload();
    void unbind();

    std::vector<Run> _runs;
    int _vertexCount = 0;
    int _indexCount = 0;
    bool _onlyQuads = true;
    bool _joinable = false;  // may the next command join the last run?
    uint32_t _lastMaterial = 0;

    std::unique_ptr<TexturedVertex[]> _vertices;
    std::unique_ptr<uint16_t[]> _indices;

    unsigned _vertexArray = 0;
    unsigned _vertexBuffer = 0;
    unsigned _indexBuffer = 0;
    unsigned _quadIndexBuffer = 0;
};

}  // namespace engine

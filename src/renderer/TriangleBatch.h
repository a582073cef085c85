#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "renderer/Triangles.h"

namespace engine {

class TrianglesCommand;

/// Draws runs of triangles commands with as few GL calls as their order allows: the vertices of all waiting commands go
/// to the card in one piece, and neighbours with one material share a draw. As long as only quads wait, the indices
/// are on the card already.
class TriangleBatch {
public:
    TriangleBatch();
    ~TriangleBatch();
    /// Makes the GL objects.
    void setup();

    /// The command waits for the next flush. One that is larger than a batch is drawn in parts, if it is of quads.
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

    void fillVertices(const TrianglesCommand& command, int firstVertex, int count, TexturedVertex* to);
    void fillRuns();
    void upload(int vertexCount);
    void drawRun(const Run& run);
    void drawInParts(TrianglesCommand* command);
    void unbind();

    std::vector<TrianglesCommand*> _waiting;
    std::vector<Run> _runs;
    int _vertexCount = 0;
    int _indexCount = 0;
    bool _onlyQuads = true;

    std::unique_ptr<TexturedVertex[]> _vertices;
    std::unique_ptr<uint16_t[]> _indices;

    unsigned _vertexArray = 0;
    unsigned _vertexBuffer = 0;
    unsigned _indexBuffer = 0;
    unsigned _quadIndexBuffer = 0;
};

}  // namespace engine

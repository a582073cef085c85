#pragma once

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "base/autoreleased.h"
#include "renderer/buffers/IndexBuffer.h"
#include "renderer/buffers/MeshVertexData.h"

namespace engine {

/// The triangles of a mesh.
class MeshIndexData : public Ref {
public:
    static MeshIndexData* create(IndexBuffer* buffer, MeshVertexData* vertices) {
        return autoreleased(new MeshIndexData(buffer, vertices));
    }

    IndexBuffer* getIndexBuffer() const { return _buffer; }
    MeshVertexData* getMeshVertexData() const { return _vertices; }

private:
    MeshIndexData(IndexBuffer* buffer, MeshVertexData* vertices) : _buffer(buffer), _vertices(vertices) {}

    RefPtr<IndexBuffer> _buffer;
    RefPtr<MeshVertexData> _vertices;
};

}  // namespace engine

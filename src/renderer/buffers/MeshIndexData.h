#pragma once

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "renderer/buffers/IndexBuffer.h"
#include "renderer/buffers/MeshVertexData.h"

namespace engine {

/// The triangles of a mesh.
class MeshIndexData : public Ref {
public:
    static MeshIndexData* create(IndexBuffer* buffer, MeshVertexData* vertices) {
        auto* data = new MeshIndexData(buffer, vertices);
        data->autorelease();
        return data;
    }

    IndexBuffer* getIndexBuffer() const { return _buffer; }
    MeshVertexData* getMeshVertexData() const { return _vertices; }

private:
    MeshIndexData(IndexBuffer* buffer, MeshVertexData* vertices) : _buffer(buffer), _vertices(vertices) {}

    RefPtr<IndexBuffer> _buffer;
    RefPtr<MeshVertexData> _vertices;
};

}  // namespace engine

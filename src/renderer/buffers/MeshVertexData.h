#pragma once

#include <utility>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "base/autoreleased.h"
#include "renderer/buffers/VertexBuffer.h"
#include "renderer/programs/GLProgram.h"

namespace engine {

/// What one vertex attribute of a mesh is, and the room it takes.
struct MeshVertexAttrib {
    int size = 0;       // components
    unsigned type = 0;  // of a component, as GL names it
    GLProgram::Slot usage = GLProgram::SLOT_POSITION;
    int sizeBytes = 0;
};

/// The vertices of a mesh, or of several that share them. The attributes lie in a vertex in their order.
class MeshVertexData : public Ref {
public:
    static MeshVertexData* create(VertexBuffer* buffer, std::vector<MeshVertexAttrib> attribs) {
        return autoreleased(new MeshVertexData(buffer, std::move(attribs)));
    }

    VertexBuffer* getVertexBuffer() const { return _buffer; }
    const std::vector<MeshVertexAttrib>& getAttribs() const { return _attribs; }

private:
    MeshVertexData(VertexBuffer* buffer, std::vector<MeshVertexAttrib> attribs)
        : _buffer(buffer), _attribs(std::move(attribs)) {}

    RefPtr<VertexBuffer> _buffer;
    std::vector<MeshVertexAttrib> _attribs;
};

}  // namespace engine

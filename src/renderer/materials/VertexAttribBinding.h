#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "renderer/programs/VertexAttribValue.h"

namespace engine {

class GLProgram;
class GLProgramState;
class MeshIndexData;

/// The vertices of a mesh as the program of a program state reads them. One is shared by all who draw that mesh with
/// that state.
class VertexAttribBinding : public Ref {
public:
    static VertexAttribBinding* create(MeshIndexData* mesh, GLProgramState* programState);
    ~VertexAttribBinding() override;

    /// Makes vertices, indices and attributes ready for a draw.
    void bind() const;
    void unbind() const;

    /// The attributes that the mesh has and the program reads, as a mask of GL indices.
    uint32_t getVertexAttribsFlags() const { return _flags; }
    /// Null for any other attribute.
    const VertexAttribValue* getVertexAttribValue(const std::string& name) const;

private:
    VertexAttribBinding(MeshIndexData* mesh, GLProgramState* programState);
    void bindBuffers() const;
    void setupVertexArray();

    RefPtr<MeshIndexData> _mesh;
    RefPtr<GLProgramState> _programState;
    RefPtr<GLProgram> _program;  // the state may get another one later
    std::vector<VertexAttribValue> _values;
    uint32_t _flags = 0;
    unsigned _vertexArray = 0;
};

}  // namespace engine

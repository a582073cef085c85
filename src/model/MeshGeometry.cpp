#include "model/MeshGeometry.h"

#include <algorithm>
#include <unordered_map>

#include "model/files/ModelFile.h"
#include "renderer/gl.h"

namespace engine {

namespace {

/// Gathers triangles, with the vertices and joints that they use.
class PieceBuilder {
public:
    explicit PieceBuilder(const MeshData& mesh) : _mesh(mesh) {
        if (!mesh.isSkinned()) _joints.push_back(0);
    }

    /// False when it would take too many joints.
    bool add(const uint32_t* corners) {
        if (_mesh.isSkinned() && !addJoints(corners)) return false;
        for (int i = 0; i < 3; ++i) {
            const auto [known, isNew] = _places.emplace(corners[i], _vertices.size());
            if (isNew) _vertices.push_back(corners[i]);
            _indices.push_back(known->second);
        }
        return true;
    }

    MeshGeometry::Piece finish() const {
        const int count = static_cast<int>(_indices.size());
        IndexBuffer* indices = IndexBuffer::create(IndexBuffer::BITS_32, count, GL_STATIC_DRAW);
        indices->updateIndices(_indices.data(), count, 0);
        return {MeshIndexData::create(indices, makeVertices()), _joints};
    }

private:
    bool addJoints(const uint32_t* corners) {
        const size_t before = _joints.size();
        for (int i = 0; i < 3; ++i) {
            for (const uint16_t joint : _mesh.joints[corners[i]]) {
                if (std::ranges::find(_joints, joint) == _joints.end()) _joints.push_back(joint);
            }
        }
        if (_joints.size() <= MeshGeometry::JOINTS_PER_DRAW) return true;
        _joints.resize(before);
        return false;
    }

    /// The vertex's joints by their numbers in this piece.
    Vec4 jointsOf(uint32_t vertex) const {
        const auto number = [&](int i) {
            return static_cast<float>(std::ranges::find(_joints, _mesh.joints[vertex][i]) - _joints.begin());
        };
        return {number(0), number(1), number(2), number(3)};
    }

    /// Calls take(slot, value) for each value that the mesh has for the vertex.
    template <typename Take>
    void forValuesOf(uint32_t vertex, Take take) const {
        const auto from = [&](GLProgram::Slot slot, const auto& list) {
            if (!list.empty()) take(slot, list[vertex]);
        };
        from(GLProgram::SLOT_POSITION, _mesh.positions);
        from(GLProgram::SLOT_NORMAL, _mesh.normals);
        from(GLProgram::SLOT_TEX_COORD, _mesh.texCoords);
        from(GLProgram::SLOT_TEX_COORD1, _mesh.secondTexCoords);
        from(GLProgram::SLOT_TEX_COORD2, _mesh.mapCoords);
        from(GLProgram::SLOT_COLOR, _mesh.colors);
        from(GLProgram::SLOT_TANGENT, _mesh.tangents);
        from(GLProgram::SLOT_BLEND_WEIGHT, _mesh.weights);
        if (_mesh.isSkinned()) take(GLProgram::SLOT_BLEND_INDEX, jointsOf(vertex));
    }

    MeshVertexData* makeVertices() const {
        std::vector<MeshVertexAttrib> attribs;
        forValuesOf(_vertices[0], [&](GLProgram::Slot slot, const auto& value) {
            attribs.push_back({static_cast<int>(sizeof value / sizeof(float)), GL_FLOAT, slot, sizeof value});
        });
        std::string bytes;
        for (const uint32_t vertex : _vertices) {
            forValuesOf(vertex, [&](GLProgram::Slot, const auto& value) {
                bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
            });
        }
        const int count = static_cast<int>(_vertices.size());
        VertexBuffer* buffer = VertexBuffer::create(static_cast<int>(bytes.size() / count), count, GL_STATIC_DRAW);
        buffer->updateVertices(bytes.data(), count, 0);
        return MeshVertexData::create(buffer, std::move(attribs));
    }

    const MeshData& _mesh;
    std::vector<uint16_t> _joints;
    std::vector<uint32_t> _vertices;                 // By their numbers in the mesh.
    std::unordered_map<uint32_t, uint32_t> _places;  // The other way round.
    std::vector<uint32_t> _indices;
};

}  // namespace

MeshGeometry::MeshGeometry(const MeshData& mesh) {
    for (size_t next = 0; next < mesh.indices.size();) {
        PieceBuilder piece(mesh);
        while (next < mesh.indices.size() && piece.add(&mesh.indices[next])) next += 3;
        _pieces.push_back(piece.finish());
    }
}

}  // namespace engine

#pragma once

#include <cstdint>
#include <vector>

#include "renderer/buffers/MeshIndexData.h"

namespace engine {

struct MeshData;

/// A mesh in GL memory. One with more joints than a draw can take is cut into pieces that each need fewer.
class MeshGeometry {
public:
    static constexpr size_t JOINTS_PER_DRAW = 60;

    struct Piece {
        RefPtr<MeshIndexData> buffers;
        /// The skin's joint for each joint number in the vertices. A rigid mesh has the one joint 0.
        std::vector<uint16_t> joints;
    };

    explicit MeshGeometry(const MeshData& mesh);

    const std::vector<Piece>& getPieces() const { return _pieces; }

private:
    std::vector<Piece> _pieces;
};

}  // namespace engine

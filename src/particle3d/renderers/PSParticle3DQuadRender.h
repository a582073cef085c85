#pragma once

#include "particle3d/renderers/PSParticle3DEntityRender.h"

namespace engine {

struct ParticleQuad;

/// Draws each particle as a flat picture, or as a cell of one.
class PSParticle3DQuadRender : public PSParticle3DEntityRender {
public:
    /// Oriented ones stand along a direction and face the camera as well as they can; perpendicular ones face a
    /// direction and are seen from both sides. That is the common one, the particle's own, or its orientation's.
    enum BillboardType {
        POINT,
        ORIENTED_COMMON,
        ORIENTED_SELF,
        ORIENTED_SHAPE,
        PERPENDICULAR_COMMON,
        PERPENDICULAR_SELF
    };
    friend PSWords wordsOf(BillboardType) {
        return {"point",          "oriented_common",      "oriented_self",
                "oriented_shape", "perpendicular_common", "perpendicular_self"};
    }
    /// Which point of the picture lies at the particle.
    enum Origin {
        TOP_LEFT,
        TOP_CENTER,
        TOP_RIGHT,
        CENTER_LEFT,
        CENTER,
        CENTER_RIGHT,
        BOTTOM_LEFT,
        BOTTOM_CENTER,
        BOTTOM_RIGHT
    };
    friend PSWords wordsOf(Origin) {
        return {"top_left",     "top_center",  "top_right",     "center_left", "center",
                "center_right", "bottom_left", "bottom_center", "bottom_right"};
    }
    /// What a particle's rotation turns: the picture within the quad, or the quad.
    enum RotationType { TEXTURE_COORDS, VERTEX };
    friend PSWords wordsOf(RotationType) { return {"texcoord", "vertex"}; }

    BillboardType billboardType = POINT;
    Origin billboardOrigin = CENTER;
    RotationType rotationType = TEXTURE_COORDS;
    Vec3 commonDirection{0, 0, 1};
    Vec3 commonUpVector{0, 1, 0};

    // Cells are counted row by row from the top left. 0 changes nothing.
    void setTextureCoordsRows(uint16_t rows) { _rows = rows ? rows : _rows; }
    void setTextureCoordsColumns(uint16_t columns) { _columns = columns ? columns : _columns; }

    void render(const PSDrawing& drawing) override;

private:
    struct Axes {
        Vec3 right, up, backward;
    };

    Axes commonAxes() const;
    Axes axesOf(const PSParticle3D& particle, const Axes& common, const Quaternion& nodeRotation) const;
    void chooseCell(ParticleQuad& quad, uint16_t cell) const;
    void turn(ParticleQuad& quad, const Vec3& axis, float angle) const;

    uint16_t _rows = 1;
    uint16_t _columns = 1;
};

}  // namespace engine

#pragma once

#include "particle3d/emitters/PSEmitter.h"

namespace engine {

/// Particles begin on the triangles of a model, or at the emitter when that has none.
class PSMeshSurfaceEmitter : public PSEmitter {
public:
    /// The first two favour the model's first triangles. No script can ask for the corners.
    enum Distribution { HOMOGENEOUS, HETEROGENEOUS_1, HETEROGENEOUS_2, VERTEX, EDGE };
    friend PSWords wordsOf(Distribution) { return {"homogeneous", "heterogeneous_1", "heterogeneous_2", "", "edge"}; }
    using Triangle = std::array<Vec3, 3>;

    /// As the script gives it.
    std::string meshName;
    Distribution distribution = HOMOGENEOUS;

    /// Loads the triangles. Before that it emits nothing.
    void build(const std::string& modelFile);

    bool hasRunOut() const override { return !_triangles || PSEmitter::hasRunOut(); }

protected:
    void initParticlePosition(PSParticle3D& particle) override;
    Vec3 initParticleDirection(PSParticle3D& particle) override;

private:
    const Triangle& chooseTriangle() const;
    Vec3 choosePoint(const Triangle& triangle) const;

    /// Copies of the emitter share them.
    std::shared_ptr<const std::vector<Triangle>> _triangles;
    /// Of the triangle chosen last.
    Vec3 _normal;
};

}  // namespace engine

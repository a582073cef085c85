#pragma once

#include "armature/data/ContourData.h"
#include "base/RefPtr.h"
#include "math/Mat4.h"

namespace engine::armature {

/// One contour of a display, where it is now in the space of the armature's parent.
class ColliderBody : public Ref {
public:
    explicit ColliderBody(ContourData* contour)
        : _contour(contour), _calculated(contour ? contour->vertices.size() : 0) {}

    ContourData* getContourData() const { return _contour; }
    const std::vector<Vec2>& getCalculatedVertexList() const { return _calculated; }
    void updateTransform(const Mat4& transform) {
        const float* m = transform.m;
        for (size_t i = 0; i < _calculated.size(); ++i) {
            const Vec2& vertex = _contour->vertices[i];
            _calculated[i] = {m[0] * vertex.x + m[4] * vertex.y + m[12], m[1] * vertex.x + m[5] * vertex.y + m[13]};
        }
    }

private:
    RefPtr<ContourData> _contour;
    std::vector<Vec2> _calculated;
};

}  // namespace engine::armature

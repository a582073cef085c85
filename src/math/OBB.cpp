#include "math/OBB.h"

namespace engine {

OBB::OBB(const AABB& box) : center((box.min + box.max) * 0.5f), extents((box.max - box.min) * 0.5f) {
    computeExtAxis();
}

void OBB::computeExtAxis() {
    extentX = xAxis * extents.x;
    extentY = yAxis * extents.y;
    extentZ = zAxis * extents.z;
}

}  // namespace engine

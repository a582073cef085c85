#pragma once

#include <vector>

#include "math/Vec3.h"
#include "math/Vec4.h"

namespace engine {

/// The joints of all copies of an instanced draw, three texels each: as uniforms they would be far too many.
class BoneTexture {
public:
    BoneTexture() = default;
    ~BoneTexture();
    BoneTexture(const BoneTexture&) = delete;
    BoneTexture& operator=(const BoneTexture&) = delete;

    /// The rows are filled up to whole lines of the texture.
    void upload(std::vector<Vec4>& rows, size_t jointsPerCopy);

    unsigned getName() const { return _name; }
    /// Joints of a copy, joints in a line, lines.
    const Vec3& getLayout() const { return _layout; }

private:
    unsigned _name = 0;
    Vec3 _layout;
};

}  // namespace engine

#pragma once

#include <string>

#include "armature/data/ContourData.h"
#include "base/Vector.h"

namespace engine::armature {

/// The pivot and the outlines of a sprite frame that bones show.
class TextureData : public Ref {
public:
    void addContour(ContourData* contour) { contours.pushBack(contour); }
    ContourData* getContour(int index) const { return contours.at(index); }

    float height = 0;
    float width = 0;
    // Fractions of the size.
    float pivotX = 0.5f;
    float pivotY = 0.5f;
    std::string name;
    Vector<ContourData*> contours;
};

}  // namespace engine::armature

#pragma once

#include "armature/data/DisplayData.h"
#include "base/Vector.h"

namespace engine::armature {

/// A bone's rest pose and what it can show.
class BoneData : public BaseData {
public:
    void addDisplay(DisplayData* display) { displays.pushBack(display); }
    DisplayData* getDisplay(int index) const { return displays.at(index); }

    std::string name;
    /// Empty for a top bone.
    std::string parentName;
    Vector<DisplayData*> displays;
};

}  // namespace engine::armature

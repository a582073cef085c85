#pragma once

#include "armature/data/MovementData.h"

namespace engine::armature {

/// The movements of the armature of the same name.
class AnimationData : public Ref {
public:
    void addMovement(MovementData* movement) {
        movements.insert(movement->name, movement);
        movementNames.push_back(movement->name);
    }
    MovementData* getMovement(const std::string& movementName) const { return movements.at(movementName); }
    ssize_t getMovementCount() const { return movements.size(); }

    std::string name;
    Map<std::string, MovementData*> movements;
    /// As they were added: a name that came twice is here twice.
    std::vector<std::string> movementNames;
};

}  // namespace engine::armature

#include "particle3d/behaviours/PSSlaveBehaviour.h"
#include "particle3d/script/PSManager.h"

namespace engine {

static constexpr PSBehaviourManager::Kind behaviourKinds[] = {
    PSBehaviourManager::kind<PSSlaveBehaviour>("Slave"),
};

template <>
const PSBehaviourManager& PSBehaviourManager::getInstance() {
    static constexpr PSBehaviourManager manager(behaviourKinds);
    return manager;
}

}  // namespace engine

#include "network/whenScriptsEnd.h"

#include "scene/Director.h"

namespace engine {

void whenScriptsEnd(std::function<void()> step) {
    Director::addResetStep(ResetStep::SCRIPTS, std::move(step));
}

}  // namespace engine

#include "network/whenScriptsEnd.h"

#include "scene/Director.h"

namespace engine {

void whenScriptsEnd(std::function<void()> step) {
    Director::addResetStep(7, std::move(step));
}

}  // namespace engine

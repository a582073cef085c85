#pragma once

#include "scene/Director.h"

namespace engine {

inline Director& director() {
    return *Director::getInstance();
}

}  // namespace engine

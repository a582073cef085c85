#pragma once

namespace engine {

/// What a create function answers: the new object, autoreleased, or null when its initialiser fails.
template <typename T, typename Init>
T* made(T* object, Init init) {
    object->autorelease();
    return init(*object) ? object : nullptr;
}

}  // namespace engine

#pragma once

#include <functional>
#include <utility>

namespace engine {

/// What a create function answers: the new object, which lives on only if somebody retains it.
template <typename T>
T* autoreleased(T* object) {
    object->autorelease();
    return object;
}

/// The same, or null when its initialiser fails: autoreleased(new Sprite, &Sprite::initWithSpriteFrame, frame).
template <typename T, typename Init, typename... Arguments>
T* autoreleased(T* object, Init init, Arguments&&... arguments) {
    object->autorelease();
    return std::invoke(init, *object, std::forward<Arguments>(arguments)...) ? object : nullptr;
}

}  // namespace engine

#pragma once

namespace engine {

/// Calls the function the first time that this place in the code is reached: how a room registers with the `Director`
/// when it is first used. Give it a lambda, since the type is what tells places apart.
template <typename Function>
void once(Function function) {
    [[maybe_unused]] static const bool done = (function(), true);
}

}  // namespace engine

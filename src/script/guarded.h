#pragma once

#include <type_traits>

#include "script/ScriptMethod.h"

namespace engine {

/// A function for the interpreter's own tables that turns C++ exceptions into Python errors.
template <auto Function, typename... A>
auto guarded(A... arguments) -> decltype(Function(arguments...)) {
    try {
        return Function(arguments...);
    } catch (...) {
        raiseCaughtException();
        if constexpr (std::is_pointer_v<decltype(Function(arguments...))>) {
            return nullptr;
        } else {
            return -1;
        }
    }
}

}  // namespace engine

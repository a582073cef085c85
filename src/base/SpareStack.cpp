#include "base/SpareStack.h"

#include <csignal>

namespace engine {

SpareStack::SpareStack() {
    constexpr size_t size = 1 << 17;
    stack_t present{};
    if (sigaltstack(nullptr, &present) != 0 || !(present.ss_flags & SS_DISABLE)) return;
    _memory = std::make_unique_for_overwrite<char[]>(size);
    const stack_t spare{.ss_sp = _memory.get(), .ss_flags = 0, .ss_size = size};
    sigaltstack(&spare, nullptr);
}

SpareStack::~SpareStack() {
    const stack_t none{.ss_sp = nullptr, .ss_flags = SS_DISABLE, .ss_size = 0};
    if (_memory) sigaltstack(&none, nullptr);
}

}  // namespace engine

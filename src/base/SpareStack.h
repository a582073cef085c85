#pragma once

#include <memory>

namespace engine {

/// While it lives, the thread that made it has a second stack for signal handlers. Without one, a thread that overflows
/// its stack ends the process before the crash can be reported.
class SpareStack {
public:
    SpareStack();
    ~SpareStack();
    SpareStack(const SpareStack&) = delete;
    SpareStack& operator=(const SpareStack&) = delete;

private:
    std::unique_ptr<char[]> _memory;  // Null when the thread had one already, as under a sanitizer.
};

}  // namespace engine

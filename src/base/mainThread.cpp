#include "base/mainThread.h"

#include <atomic>
#include <stdexcept>

namespace engine {

// The address of a thread's own variable tells threads apart more cheaply than their ids. With
// a single byte of such variables, mold makes now and then a program that can't be loaded; hence the alignment.
alignas(16) static thread_local char threadMark;
static std::atomic<char*> mainThreadMark{nullptr};

void setMainThread() {
    mainThreadMark.store(&threadMark, std::memory_order_relaxed);
}

bool isMainThread() {
    char* mark = mainThreadMark.load(std::memory_order_relaxed);
    if (mark) return mark == &threadMark;
    return mainThreadMark.compare_exchange_strong(mark, &threadMark);
}

void requireMainThread() {
    if (!isMainThread()) throw std::runtime_error("this needs OpenGL, which only the main thread has");
}

}  // namespace engine

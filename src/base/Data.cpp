#include "base/Data.h"

#include <sys/mman.h>
#include <unistd.h>

namespace engine {

/// Lets a large block come in large pages: the system clears and maps them several times faster than small ones.
static void askForLargePages(unsigned char* bytes, size_t size) {
    if (size < 4 << 20) return;
    const auto pageSize = static_cast<uintptr_t>(sysconf(_SC_PAGESIZE));
    const auto start = (reinterpret_cast<uintptr_t>(bytes) + pageSize - 1) / pageSize * pageSize;
    const auto end = (reinterpret_cast<uintptr_t>(bytes) + size) / pageSize * pageSize;
    madvise(reinterpret_cast<void*>(start), end - start, MADV_HUGEPAGE);
}

Data Data::allocate(int64_t size) {
    Data data;
    auto* bytes = size >= 0 ? static_cast<unsigned char*>(std::malloc(size + 1)) : nullptr;
    if (!bytes) return data;
    askForLargePages(bytes, size);
    bytes[size] = 0;
    data.fastSet(bytes, size);
    return data;
}

}  // namespace engine

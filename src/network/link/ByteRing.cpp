#include "network/link/ByteRing.h"

#include <sys/mman.h>
#include <unistd.h>

#include <new>

namespace engine {

static char* mapTwice(size_t size) {
    const int memory = memfd_create("ring", MFD_CLOEXEC);
    const bool isThere = memory >= 0 && ftruncate(memory, static_cast<off_t>(size)) == 0;
    // The first mapping finds the place for both.
    void* place = isThere ? mmap(nullptr, 2 * size, PROT_READ | PROT_WRITE, MAP_SHARED, memory, 0) : MAP_FAILED;
    if (place != MAP_FAILED) {
        void* second = static_cast<char*>(place) + size;
        if (mmap(second, size, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_FIXED, memory, 0) == MAP_FAILED) {
            munmap(place, 2 * size);
            place = MAP_FAILED;
        }
    }
    if (memory >= 0) close(memory);
    if (place == MAP_FAILED) throw std::bad_alloc();
    return static_cast<char*>(place);
}

ByteRing::ByteRing() : _memory(mapTwice(capacity)) {}

ByteRing::~ByteRing() {
    munmap(_memory, 2 * capacity);
}

}  // namespace engine

#include "platform/SharedMemory.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <utility>

#include "base/log.h"

namespace engine {

static constexpr const char* semaphoreName = "/mac_qz_semx";

SharedMemory& SharedMemory::getInstance() {
    static SharedMemory instance;
    return instance;
}

SharedMemory::~SharedMemory() {
    // By now the log is closed.
    std::puts("\n ~MacShmStructContrllor ");
    leave();
}

bool SharedMemory::attach(const std::string& name, int size) {
    if (name.empty() || size < 0) return false;
    if (name == _name) return true;
    errno = 0;
    const int file = shm_open(name.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    log("shmid=%d,%d,%d,%d", file, errno, 512, 13);
    if (file < 0) return false;

    const size_t needed = static_cast<size_t>(size) + sizeof(Block);
    struct stat present {};
    // Never made smaller: others may use it in its full length.
    const bool grown = fstat(file, &present) == 0 && (present.st_size >= static_cast<off_t>(needed) ||
                                                      ftruncate(file, static_cast<off_t>(needed)) == 0);
    log("ftruncate=%d", errno);
    void* mapping = grown ? mmap(nullptr, needed, PROT_READ | PROT_WRITE, MAP_SHARED, file, 0) : MAP_FAILED;
    log("shmptr=%p,%d", mapping, errno);
    close(file);
    if (mapping == MAP_FAILED) return false;

    leave();
    _name = name;
    _block = static_cast<Block*>(mapping);
    _size = needed;
    _semaphore = sem_open(semaphoreName, O_CREAT, 0644, 1);
    log("Mac_CreateShm1=%d", ++std::atomic_ref(_block->users));
    return true;
}

void SharedMemory::detach() {
    log("Mac_DestroyShm");
    if (_block) log("Mac_DestroyShm1=%d", leave());
}

void SharedMemory::abandon() {
    if (Block* block = _block) signOff(*block);
}

int SharedMemory::signOff(Block& block) const {
    const int left = --std::atomic_ref(block.users);
    if (left <= 0) {
        sem_unlink(semaphoreName);
        shm_unlink(_name.c_str());
    }
    return left;
}

int SharedMemory::leave() {
    Block* block = std::exchange(_block, nullptr);
    if (!block) return 0;
    const int left = signOff(*block);
    if (_semaphore != SEM_FAILED) sem_close(_semaphore);
    munmap(block, _size);
    _name.clear();
    _semaphore = SEM_FAILED;
    return left;
}

bool SharedMemory::lock() {
    if (_semaphore == SEM_FAILED) return false;
    timespec end;
    clock_gettime(CLOCK_REALTIME, &end);
    ++end.tv_sec;
    // Nobody needs a second. A program that died in the middle never gives the semaphore back, so it is taken over.
    return TEMP_FAILURE_RETRY(sem_timedwait(_semaphore, &end)) == 0 || errno == ETIMEDOUT;
}

void SharedMemory::unlock() {
    // It is free already if somebody took this program for dead.
    int value = 0;
    if (sem_getvalue(_semaphore, &value) == 0 && value <= 0) sem_post(_semaphore);
}

bool SharedMemory::write(int32_t tag, std::string_view bytes) {
    if (!_block || bytes.size() > _size - sizeof(Block) || !lock()) return false;
    _block->length = static_cast<int32_t>(bytes.size() + sizeof(Block));
    _block->tag = tag;
    std::memcpy(_block->bytes, bytes.data(), bytes.size());
    unlock();
    return true;
}

bool SharedMemory::read(const std::string& name, int32_t tag, std::string& bytes) {
    if (!_block || name != _name || tag == 0 || !lock()) return false;
    const bool found = _block->tag == tag;
    if (found) {
        // Whoever wrote it may have had more room than was asked for here.
        const size_t length = std::clamp<int64_t>(_block->length, sizeof(Block), static_cast<int64_t>(_size));
        bytes.assign(_block->bytes, length - sizeof(Block));
    }
    unlock();
    return found;
}

}  // namespace engine

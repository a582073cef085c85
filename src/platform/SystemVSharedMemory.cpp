#include "platform/SystemVSharedMemory.h"

#include <sys/shm.h>

#include <algorithm>

namespace engine {

/// One that an earlier run left behind would stand in the way until the machine restarts.
static void removeUnusedSegment(key_t key) {
    const int segment = shmget(key, 0, 0);
    shmid_ds state;
    if (segment >= 0 && shmctl(segment, IPC_STAT, &state) == 0 && state.shm_nattch == 0) {
        shmctl(segment, IPC_RMID, nullptr);
    }
}

bool SystemVSharedMemory::attach(const std::string& name, int size) {
    if (name.empty() || size < 0) return false;
    if (name == _name) return true;
    removeUnusedSegment(_key);
    const size_t needed = static_cast<size_t>(size) + sizeof(Block);
    const int segment = shmget(_key, needed, IPC_CREAT | IPC_EXCL | 0600);
    if (segment < 0) return false;
    void* mapping = shmat(segment, nullptr, 0);
    if (reinterpret_cast<intptr_t>(mapping) == -1) return false;

    detach();
    _name = name;
    _block = static_cast<Block*>(mapping);
    _size = needed;
    return true;
}

void SystemVSharedMemory::detach() {
    if (_block) shmdt(_block);
    _block = nullptr;
    _name.clear();
}

bool SystemVSharedMemory::write(int32_t tag, std::string_view bytes) {
    if (!_block || bytes.size() > _size - sizeof(Block)) return false;
    _block->length = static_cast<int32_t>(bytes.size() + sizeof(Block));
    _block->tag = tag;
    bytes.copy(_block->bytes, bytes.size());
    return true;
}

std::optional<std::string_view> SystemVSharedMemory::read(const std::string& name, int32_t tag) const {
    if (!_block || name != _name || tag == 0 || _block->tag != tag) return std::nullopt;
    const size_t length = std::clamp<int64_t>(_block->length, sizeof(Block), static_cast<int64_t>(_size));
    return std::string_view(_block->bytes, length - sizeof(Block));
}

}  // namespace engine

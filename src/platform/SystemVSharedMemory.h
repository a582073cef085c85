#pragma once

#include <sys/types.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// As `SharedMemory`, for programs that look for the record in a System V segment. Nothing guards it, and it outlives
/// the process that made it.
class SystemVSharedMemory {
public:
    explicit SystemVSharedMemory(key_t key = 3864) : _key(key) {}
    ~SystemVSharedMemory() { detach(); }
    SystemVSharedMemory(const SystemVSharedMemory&) = delete;
    SystemVSharedMemory& operator=(const SystemVSharedMemory&) = delete;

    /// Makes an empty record with room for that many bytes; false while anybody else is attached to the segment.
    bool attach(const std::string& name, int size);
    void detach();
    bool write(int32_t tag, std::string_view bytes);
    /// The bytes in their place; nothing when the record isn't of this name and number.
    std::optional<std::string_view> read(const std::string& name, int32_t tag) const;

private:
    struct Block {
        int32_t length;  // With the 8 bytes before the record's own.
        int32_t tag;
        char bytes[];
    };

    const key_t _key;
    std::string _name;
    Block* _block = nullptr;
    size_t _size = 0;
};

}  // namespace engine

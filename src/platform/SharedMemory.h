#pragma once

#include <semaphore.h>

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

/// One record that the programs on this machine share under a name: the bytes written last, and a number that says what
/// they are. A process is attached to one name at a time. The last one to leave takes the record with it. Main thread
/// only.
class SharedMemory {
public:
    static SharedMemory& getInstance();
    ~SharedMemory();

    /// Makes the record, with room for that many bytes, when nobody has yet.
    bool attach(const std::string& name, int size);
    void detach();
    /// For a process that is about to die, on any thread: it neither logs, allocates nor locks.
    void abandon();
    /// False when nothing is attached or the bytes don't fit.
    bool write(int32_t tag, std::string_view bytes);
    /// False when the record isn't of this name and number.
    bool read(const std::string& name, int32_t tag, std::string& bytes);

private:
    struct Block {
        int32_t unused;
        int32_t users;
        int32_t length;  // With the 16 bytes before the record's own.
        int32_t tag;
        char bytes[];
    };

    SharedMemory() = default;
    /// Gives the number of those who stay.
    int leave();
    int signOff(Block& block) const;
    bool lock();
    void unlock();

    std::string _name;
    Block* _block = nullptr;
    size_t _size = 0;
    sem_t* _semaphore = SEM_FAILED;
};

}  // namespace engine

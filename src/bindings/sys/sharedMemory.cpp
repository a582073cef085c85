#include "platform/SharedMemory.h"
#include "bindings/sys/sysFunctions.h"

// Memory that the game shares with other programs on the machine.

namespace engine {

/// Scripts know a failure by the interpreter's SystemError, which a null without an error raises.
static PyObject* noneIf(bool success) {
    if (!success) return nullptr;
    Py_RETURN_NONE;
}

static PyObject* readShared(const char* name, int tag) {
    std::string bytes;
    return SharedMemory::getInstance().read(name, tag, bytes) ? toScript(bytes) : nullptr;
}

static constexpr ScriptMethod sharedMemoryMethods[] = {
    function<[](const char*, const char* name, int size) {
        return noneIf(SharedMemory::getInstance().attach(name, size));
    }>("CreateShareMem(unused, name, size)"),
    function<[](AnyArguments) { SharedMemory::getInstance().detach(); }>("DestroyShareMem"),
    function<[](int tag, std::string_view bytes) { return noneIf(SharedMemory::getInstance().write(tag, bytes)); }>(
        "WriteShareMem(tag, data)"),
    function<readShared>("ReadShareMem(name, tag)"),
};

std::span<const ScriptMethod> sharedMemoryFunctions() {
    return sharedMemoryMethods;
}

}  // namespace engine

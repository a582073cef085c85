#include "files/parseXml.h"

#include <cstdint>

#include "base/log.h"

namespace engine {

static thread_local uintptr_t stackAtStart = 0;

static uintptr_t stackNow() {
    return reinterpret_cast<uintptr_t>(__builtin_frame_address(0));
}

/// The parser calls itself for each level and has no limit, so a text of opening tags alone would exhaust the stack.
/// It comes here for memory every few hundred elements.
static void* allocateUnlessTooDeep(size_t size) {
    constexpr uintptr_t mostStack = 256 << 10;
    if (stackNow() + mostStack < stackAtStart) throw rapidxml::parse_error("nested too deep", nullptr);
    return new char[size];
}

bool parseXml(rapidxml::xml_document<>& document, char* text, const std::string& name) {
    document.clear();
    document.set_allocator(allocateUnlessTooDeep, nullptr);
    stackAtStart = stackNow();
    try {
        document.parse<rapidxml::parse_default>(text);
        return true;
    } catch (const rapidxml::parse_error& error) {
        logError("%s:Parse ERROR: %s\n", name.c_str(), error.what());
        document.clear();
        return false;
    }
}

}  // namespace engine

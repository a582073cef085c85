#include "services/crash/codeModules.h"

#include <dlfcn.h>
#include <link.h>
#include <sys/auxv.h>

#include <cerrno>
#include <span>

#include "base/ByteReader.h"

namespace engine {

using Segment = ElfW(Phdr);
using Segments = std::span<const Segment>;

static std::string_view buildIdOf(uintptr_t base, Segments segments) {
    for (const Segment& segment : segments) {
        if (segment.p_type != PT_NOTE) continue;
        ByteReader notes(reinterpret_cast<const void*>(base + segment.p_vaddr), segment.p_memsz);
        const auto padded = [&notes](size_t size) { return notes.text((size + 3) / 4 * 4).substr(0, size); };
        while (notes.left() > 0) {
            const auto note = notes.read<ElfW(Nhdr)>();
            const std::string_view owner = padded(note.n_namesz);
            const std::string_view content = padded(note.n_descsz);
            if (note.n_type == NT_GNU_BUILD_ID && owner.starts_with("GNU")) return content;
        }
    }
    return {};
}

static Segments segmentsOfProgram() {
    return {reinterpret_cast<const Segment*>(getauxval(AT_PHDR)), getauxval(AT_PHNUM)};
}

/// A library begins with the head of its file.
static Segments segmentsOfLibrary(uintptr_t base) {
    const auto* head = reinterpret_cast<const ElfW(Ehdr)*>(base);
    return head ? Segments(reinterpret_cast<const Segment*>(base + head->e_phoff), head->e_phnum) : Segments();
}

CodeModule moduleAt(uintptr_t address) {
    // The one way to ask the loader that takes no lock.
    dl_find_object found;
    if (_dl_find_object(reinterpret_cast<void*>(address), &found) != 0) return {};
    const uintptr_t base = found.dlfo_link_map->l_addr;
    const std::string_view path = found.dlfo_link_map->l_name;
    if (path.empty()) return {base, program_invocation_name, buildIdOf(base, segmentsOfProgram())};
    return {base, path, buildIdOf(base, segmentsOfLibrary(base))};
}

std::optional<uintptr_t> baseOfBuild(std::string_view buildId) {
    struct Search {
        std::string_view buildId;
        std::optional<uintptr_t> base;
    } search{buildId, {}};
    const auto look = [](dl_phdr_info* module, size_t, void* argument) -> int {
        auto& search = *static_cast<Search*>(argument);
        if (buildIdOf(module->dlpi_addr, {module->dlpi_phdr, module->dlpi_phnum}) != search.buildId) return false;
        search.base = module->dlpi_addr;
        return true;
    };
    if (!buildId.empty()) dl_iterate_phdr(look, &search);
    return search.base;
}

}  // namespace engine

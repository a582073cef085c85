#pragma once

#include <span>
#include <string>
#include <vector>

#include "base/Data.h"
#include "files/CCAloneFile.h"
#include "files/pakFormat.h"

namespace engine {

/// One open "PACK" archive. Once open it never changes, so any number of threads may read it at once.
class PakArchive {
public:
    /// An archive without elements opens too.
    bool open(const std::string& path);

    /// Null when the archive doesn't hold it.
    const PakIndexEntry* find(uint32_t id) const;
    /// The decoded element; its buffer is null when the archive is damaged there.
    Data load(const PakIndexEntry& entry) const { return decode(entry, loadStored(entry)); }

    const PakHeader& header() const { return _header; }
    std::span<const PakIndexEntry> entries() const { return _index; }
    /// The element's bytes as they lie in the archive.
    Data loadStored(const PakIndexEntry& entry) const;
    static Data decode(const PakIndexEntry& entry, Data stored);

private:
    CCAloneFile _file;
    uint64_t _fileSize = 0;
    PakHeader _header{};
    std::vector<PakIndexEntry> _index;
};

}  // namespace engine

#include "files/PakArchive.h"

#include <algorithm>
#include <cstring>

#include "files/packing.h"

namespace engine {

bool PakArchive::open(const std::string& path) {
    if (!_file.Open(path, "rb")) return false;
    _fileSize = _file.Size();

    if (!_file.ReadAt(0, &_header, sizeof(_header)) || std::memcmp(_header.magic, "PACK", 4) != 0) return false;
    if (_header.count == 0) return true;
    const auto liesInFile = [&](uint64_t offset) { return offset >= sizeof(_header) && offset < _fileSize; };
    if (!liesInFile(_header.indexOffset) || !liesInFile(_header.dataOffset)) return false;
    if (_header.count > (_fileSize - _header.indexOffset) / sizeof(PakIndexEntry)) return false;

    _index.resize(_header.count);
    return _file.ReadAt(_header.indexOffset, _index.data(), _header.count * sizeof(PakIndexEntry));
}

const PakIndexEntry* PakArchive::find(uint32_t id) const {
    const auto found = std::lower_bound(_index.begin(), _index.end(), id,
                                        [](const PakIndexEntry& entry, uint32_t wanted) { return entry.id < wanted; });
    return id != 0 && found != _index.end() && found->id == id ? &*found : nullptr;
}

Data PakArchive::loadStored(const PakIndexEntry& entry) const {
    const uint32_t storedSize = entry.storedSize();
    if (uint64_t{entry.offset} + storedSize > _fileSize) return {};
    Data stored = Data::allocate(storedSize);
    if (!stored.getBytes() || !_file.ReadAt(entry.offset, stored.getBytes(), storedSize)) return {};
    return stored;
}

Data PakArchive::decode(const PakIndexEntry& entry, Data stored) {
    const auto size = static_cast<size_t>(stored.getSize());
    if (entry.kind() != PakIndexEntry::PLAIN) {
        const uint8_t mode =
            entry.kind() == PakIndexEntry::POSITION_CODED ? PackingMode::POSITION_CODE : CCf_GetDecompressMode();
        stored = decodeContent(std::move(stored), 0, size, entry.size, mode);
    }
    return stored.getSize() == entry.size ? std::move(stored) : Data();
}

}  // namespace engine

#include "files/flsArchive.h"

#include <zlib.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <unordered_map>
#include <unordered_set>

#include "base/ByteReader.h"
#include "files/leavesItsFolder.h"
#include "files/plainFiles.h"
#include "files/replaceFile.h"
#include "files/withSlashes.h"

namespace engine {

// A header of 64 bytes, the entries with a header each, the directory, and at the end where the directory begins.

static constexpr uint32_t archiveMark = 0xA1985237;
static constexpr uint32_t entryMark = 0xA0975237;
static constexpr uint32_t recordMark = 0x87F2017C;
static constexpr size_t entryHeaderSize = 18;
static constexpr size_t recordSize = 28;
// Names are scrambled, so that the archive can't be searched for them.
static constexpr char nameKey = 0x6B;

static std::string scrambled(std::string name) {
    for (char& letter : name) letter = static_cast<char>((letter == '/' ? '\\' : letter) ^ nameKey);
    return name;
}
static std::string unscrambled(std::string_view name) {
    std::string result(name);
    for (char& letter : result) {
        letter = static_cast<char>(letter ^ nameKey);
        if (letter == '\\') letter = '/';
    }
    return result;
}

// --- Reading ---

/// What records of zip archives have in the same order.
static void readSizes(ByteReader& reader, FlsEntry& entry) {
    entry.method = reader.read<uint16_t>();
    entry.time = reader.read<uint16_t>();
    entry.date = reader.read<uint16_t>();
    entry.checksum = reader.read<uint32_t>();
    entry.compressedSize = reader.read<uint32_t>();
    entry.size = reader.read<uint32_t>();
}

static FlsError parseDirectory(std::string_view archive, std::vector<FlsEntry>& entries) {
    ByteReader reader(archive);
    if (archive.size() < 8 || !reader.seek(archive.size() - 8)) return FlsError::NOT_AN_ARCHIVE;
    const auto directory = reader.read<uint32_t>();
    if (reader.read<uint32_t>() != archiveMark || !reader.seek(directory)) return FlsError::NOT_AN_ARCHIVE;
    while (reader.left() >= recordSize && reader.read<uint32_t>() == recordMark) {
        FlsEntry entry;
        readSizes(reader, entry);
        entry.offset = reader.read<uint32_t>();
        entry.name = unscrambled(reader.text(reader.read<uint16_t>()));
        if (!reader.ok()) return FlsError::BAD_ENTRY;
        entries.push_back(std::move(entry));
    }
    return FlsError::NONE;
}

FlsError readFlsDirectory(const std::string& path, std::vector<FlsEntry>& entries) {
    const std::optional<std::string> archive = readPlainFile(path);
    return archive ? parseDirectory(*archive, entries) : FlsError::CANT_OPEN;
}

/// False when the packed bytes don't give exactly what was announced.
static bool unpack(std::string_view packed, const FlsEntry& entry, std::string& content) {
    const uint32_t size = entry.size;
    if (entry.method == 0) {
        content = packed;
    } else {
        // Deflate makes nothing smaller than a thousandth.
        if (entry.method != 8 || size / 1100 > packed.size()) return false;
        content.resize(size);
        z_stream stream{};
        stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
        stream.avail_in = static_cast<uInt>(packed.size());
        stream.next_out = reinterpret_cast<Bytef*>(content.data());
        stream.avail_out = size;
        if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) return false;
        const int result = inflate(&stream, Z_FINISH);
        inflateEnd(&stream);
        if (result != Z_STREAM_END || stream.total_out != size) return false;
    }
    return content.size() == size && crc32(0, reinterpret_cast<const Bytef*>(content.data()),
                                           static_cast<uInt>(content.size())) == entry.checksum;
}

static bool isWhole(std::string_view packed, const FlsEntry& entry) {
    std::string content;
    return unpack(packed, entry, content);
}

FlsError readFlsEntry(const std::string& path, const FlsEntry& entry, std::string& content) {
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return FlsError::CANT_OPEN;
    const auto fileSize = static_cast<uint64_t>(file.tellg());
    if (entry.offset + entryHeaderSize + entry.compressedSize > fileSize) return FlsError::BAD_ENTRY;
    std::string bytes(entryHeaderSize + entry.compressedSize, '\0');
    file.seekg(entry.offset);
    file.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    ByteReader reader(bytes);
    if (!file || reader.read<uint32_t>() != entryMark) return FlsError::BAD_ENTRY;
    const std::string_view packed = std::string_view(bytes).substr(entryHeaderSize);
    return unpack(packed, entry, content) ? FlsError::NONE : FlsError::BAD_ENTRY;
}

// --- Writing ---

template <typename T>
static void append(std::string& to, T value) {
    to.append(reinterpret_cast<const char*>(&value), sizeof value);
}

/// Puts an archive together, entry by entry.
class FlsWriter {
public:
    FlsWriter() : _bytes(64, '\0') {
        static constexpr unsigned char start[] = {0x46, 0x4C, 0x53, 0, 3, 0, 0, 0, 4, 0, 0, 0, 0xFD, 0xFD, 0, 0, 0xB8};
        std::memcpy(_bytes.data(), start, sizeof start);
        _bytes[24] = 0x40;
        _bytes[60] = static_cast<char>(0xF0);
    }

    void add(FlsEntry entry, std::string_view packed) {
        entry.offset = static_cast<uint32_t>(_bytes.size());
        append(_bytes, entryMark);
        append(_bytes, entry.method);
        append(_bytes, entry.checksum);
        append(_bytes, entry.compressedSize);
        append(_bytes, entry.size);
        _bytes += packed;
        _entries.push_back(std::move(entry));
    }

    bool write(const std::string& path) {
        if (_bytes.size() > UINT32_MAX) return false;
        const auto directory = static_cast<uint32_t>(_bytes.size());
        for (const FlsEntry& entry : _entries) {
            append(_bytes, recordMark);
            append(_bytes, entry.method);
            append(_bytes, entry.time);
            append(_bytes, entry.date);
            append(_bytes, entry.checksum);
            append(_bytes, entry.compressedSize);
            append(_bytes, entry.size);
            append(_bytes, entry.offset);
            append(_bytes, static_cast<uint16_t>(entry.name.size()));
            _bytes += scrambled(entry.name);
        }
        append(_bytes, directory);
        append(_bytes, archiveMark);
        if (replaceFile(path, _bytes)) return true;
        std::printf("can't open Fls file: '%s'\n", path.c_str());
        return false;
    }

private:
    std::string _bytes;
    std::vector<FlsEntry> _entries;
};

// --- From a zip archive ---

/// The end record stands before a comment of up to 64 KiB.
static size_t findZipEnd(std::string_view zip) {
    static constexpr size_t recordLength = 22;
    if (zip.size() < recordLength) return std::string_view::npos;
    const size_t found = zip.rfind("PK\x05\x06", zip.size() - recordLength);
    return found != std::string_view::npos && zip.size() - found <= recordLength + 65535 ? found
                                                                                         : std::string_view::npos;
}

/// False when the archive is damaged.
static bool copyZipEntries(std::string_view zip, FlsWriter& writer) {
    const size_t end = findZipEnd(zip);
    if (end == std::string_view::npos) return false;
    ByteReader reader(zip);
    reader.seek(end + 10);
    const auto count = reader.read<uint16_t>();
    const auto directorySize = reader.read<uint32_t>(), directoryOffset = reader.read<uint32_t>();
    if (static_cast<uint64_t>(directorySize) + directoryOffset > end) return false;
    // Other data may stand before the archive.
    const size_t start = end - directorySize - directoryOffset;
    reader.seek(end - directorySize);
    for (int i = 0; i < count; ++i) {
        FlsEntry entry;
        if (reader.read<uint32_t>() != 0x02014B50) return false;
        reader.skip(4);
        const bool enciphered = reader.read<uint16_t>() & 1;
        readSizes(reader, entry);
        const auto nameLength = reader.read<uint16_t>(), extraLength = reader.read<uint16_t>();
        const auto commentLength = reader.read<uint16_t>();
        reader.skip(8);
        const auto offset = reader.read<uint32_t>();
        entry.name = withSlashes(std::string(reader.text(nameLength)));
        reader.skip(extraLength + commentLength);
        if (!reader.ok() || enciphered || leavesItsFolder(entry.name)) return false;

        // The entry's own header has an extra field of another length.
        ByteReader local(zip);
        if (!local.seek(start + offset) || local.read<uint32_t>() != 0x04034B50) return false;
        local.skip(22);
        const auto localNameLength = local.read<uint16_t>(), localExtraLength = local.read<uint16_t>();
        local.skip(localNameLength + localExtraLength);
        const std::string_view packed = local.text(entry.compressedSize);
        if (!local.ok() || !isWhole(packed, entry)) return false;
        std::printf("Had read a file[%s] from zip file.\n", entry.name.c_str());
        writer.add(std::move(entry), packed);
    }
    return true;
}

bool ZipToFlsFile(const std::string& zipPath, std::string flsPath) {
    if (flsPath.empty()) flsPath = std::filesystem::path(zipPath).replace_extension(".fls");
    std::printf("Analysing Zip file '%s'\n", zipPath.c_str());
    const std::optional<std::string> zip = readPlainFile(zipPath);
    FlsWriter writer;
    if (!zip || !copyZipEntries(*zip, writer)) {
        std::printf("%s Zip file: '%s'\n", zip ? "not a" : "can't open", zipPath.c_str());
        return false;
    }
    std::printf("Read zip paths finish.\nWriting Fls file '%s'\n", flsPath.c_str());
    if (!writer.write(flsPath)) return false;
    std::printf("Had Writed fls file.\n");
    return true;
}

// --- Merging ---

/// An archive in memory.
class FlsArchive {
public:
    bool open(const std::string& path) {
        _bytes = readPlainFile(path).value_or("");
        if (parseDirectory(_bytes, _entries) == FlsError::NONE) return true;
        std::printf("can't open Fls file: '%s'\n", path.c_str());
        return false;
    }

    const std::vector<FlsEntry>& entries() const { return _entries; }

    /// False when the entry is damaged.
    bool copy(const FlsEntry& entry, FlsWriter& writer) const {
        ByteReader reader(_bytes);
        reader.seek(entry.offset + entryHeaderSize);
        const std::string_view packed = reader.text(entry.compressedSize);
        if (!reader.ok() || !isWhole(packed, entry)) {
            std::printf("bad local file header in %s\n", entry.name.c_str());
            return false;
        }
        writer.add(entry, packed);
        return true;
    }

private:
    std::string _bytes;
    std::vector<FlsEntry> _entries;
};

/// The names that an update adds or changes.
static std::unordered_set<std::string> changedNames(const FlsArchive& base, const FlsArchive& update) {
    std::unordered_map<std::string, const FlsEntry*> baseByName;
    for (const FlsEntry& entry : base.entries()) baseByName[entry.name] = &entry;
    std::unordered_set<std::string> changed;
    for (const FlsEntry& entry : update.entries()) {
        const FlsEntry* old = baseByName[entry.name];
        if (old && old->checksum == entry.checksum && old->size == entry.size) {
            std::printf("Is the same file:%s\n", entry.name.c_str());
            continue;
        }
        std::printf(old ? "Will update org fls file:%s\n" : "Will add file[%s]\n", entry.name.c_str());
        changed.insert(entry.name);
    }
    return changed;
}

int MergeFlsFiles(const std::string& basePath, const std::string& updatePath, const std::string& outputPath) {
    FlsArchive base, update;
    if (!base.open(basePath)) return -1;
    if (!update.open(updatePath)) return -2;
    const std::unordered_set<std::string> changed = changedNames(base, update);
    if (changed.empty()) {
        std::printf("Need not merge,mergeCount=0\n");
        return 0;
    }

    FlsWriter writer;
    for (const FlsEntry& entry : base.entries()) {
        if (!changed.contains(entry.name) && !base.copy(entry, writer)) return -1;
    }
    for (const FlsEntry& entry : update.entries()) {
        if (changed.contains(entry.name) && !update.copy(entry, writer)) return -2;
    }
    if (!writer.write(outputPath)) return -4;
    std::printf("Had update[%zu]file(s).\n", changed.size());
    return static_cast<int>(changed.size());
}

}  // namespace engine

#include "files/PakWriter.h"

#include <sys/stat.h>
#include <zlib.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <fstream>

#include "base/log.h"
#include "files/PakArchive.h"
#include "files/fileHash.h"
#include "files/lowerCase.h"
#include "files/packing.h"
#include "files/replaceFile.h"

namespace fs = std::filesystem;

namespace engine {

static constexpr size_t mostElements = 200'000;
static constexpr int64_t largestElement = 0x07FFFFFF;

static uint32_t checksum(const Data& data) {
    return static_cast<uint32_t>(crc32(0, data.getBytes(), static_cast<uInt>(data.getSize())));
}

Data PakWriter::Element::loadStored() const {
    return archive ? archive->loadStored(entry) : bytes;
}

Data PakWriter::Element::load() const {
    return PakArchive::decode(entry, loadStored());
}

bool PakWriter::Element::isWhole(const Data& content) const {
    return crc == 0 || crc == checksum(content);
}

// --- The text file beside an archive ---

static std::string dateText(uint32_t time) {
    const time_t seconds = time;
    tm local{};
    localtime_r(&seconds, &local);
    char text[80];
    std::snprintf(text, sizeof text, "%d-%d-%d %d:%d:%d", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday,
                  local.tm_hour, local.tm_min, local.tm_sec);
    return text;
}

static uint32_t timeOf(const std::string& date) {
    tm local{};
    if (std::sscanf(date.c_str(), "%d-%d-%d %d:%d:%d", &local.tm_year, &local.tm_mon, &local.tm_mday, &local.tm_hour,
                    &local.tm_min, &local.tm_sec) != 6) {
        return 0;
    }
    local.tm_year -= 1900;
    local.tm_mon -= 1;
    local.tm_isdst = -1;
    return static_cast<uint32_t>(std::max<time_t>(mktime(&local), 0));
}

/// Names, times and checksums of the elements that are in the table as they are in the archive.
static void readNames(const std::string& path, PakWriter::Elements& elements) {
    std::ifstream file(path + ".txt", std::ios::binary);
    std::string line;
    std::getline(file, line);
    std::getline(file, line);  // What the columns are.
    while (std::getline(file, line)) {
        std::string columns[8];
        size_t position = 0;
        for (std::string& column : columns) {
            const size_t end = std::min(line.find('\t', position), line.size());
            column = line.substr(position, end - position);
            position = std::min(end + 1, line.size());
        }
        const auto found = elements.find(static_cast<uint32_t>(std::strtoul(columns[1].c_str(), nullptr, 16)));
        if (found == elements.end()) continue;
        PakWriter::Element& element = found->second;
        if (std::strtoul(columns[4].c_str(), nullptr, 10) != element.entry.size) continue;
        if (std::strtoul(columns[5].c_str(), nullptr, 10) != element.entry.storedSize()) continue;
        element.time = timeOf(columns[2]);
        element.name = columns[3];
        element.crc = static_cast<uint32_t>(std::strtoul(columns[7].c_str(), nullptr, 16));
    }
}

static std::string nameTable(const PakWriter::Elements& elements, const PakHeader& header) {
    char line[600];
    std::snprintf(line, sizeof line, "TotalFile:%u\tPakTime:%s\tPakTimeSave:%x\tCRC:%x\r\n", header.count,
                  dateText(header.saveTime).c_str(), header.saveTime, header.indexCrc);
    std::string text = line;
    text += "Index\tID\tTime\tFileName\tSize\tInPakSize\tComprFlag\tCRC\r\n";
    int index = 0;
    for (const auto& [id, element] : elements) {
        const PakIndexEntry& entry = element.entry;
        std::snprintf(line, sizeof line, "%d\t%x\t%s\t%.127s\t%u\t%u\t%x\t%x\r\n", index++, id,
                      dateText(element.time).c_str(), element.name.c_str(), entry.size, entry.storedSize(),
                      entry.stored >> 27, element.crc);
        text += line;
    }
    return text;
}

// --- Elements ---

bool PakWriter::readElements(const std::string& path, Elements& elements) {
    const auto archive = std::make_shared<PakArchive>();
    if (!archive->open(path)) return false;
    for (const PakIndexEntry& entry : archive->entries()) {
        Element element;
        element.entry = entry;
        element.archive = archive;
        elements[entry.id] = std::move(element);
    }
    readNames(path, elements);
    return true;
}

void PakWriter::addElement(Element element) {
    _elements[element.entry.id] = std::move(element);
}

/// Packed when that makes it smaller.
static Data packed(const Data& content) {
    size_t length = content.getSize() * 11 / 10 + 65536;
    Data result = Data::allocate(static_cast<int64_t>(length));
    if (!result.getBytes()) return {};
    const bool done =
        CCf_Encode(content.getBytes(), content.getSize(), result.getBytes(), &length, 5, CCf_GetDecompressMode());
    if (!done || static_cast<int64_t>(length) >= content.getSize()) return {};
    Data smaller;
    smaller.copy(result.getBytes(), static_cast<int64_t>(length));
    return smaller;
}

bool PakWriter::addFile(const std::string& folder, const std::string& path) {
    if (_elements.size() >= mostElements) {
        logError("Error: The elem file count in a single pak has reach %d!", static_cast<int>(mostElements));
        return false;
    }
    const std::string file = (fs::path(folder) / path).string();
    struct stat status {};
    std::ifstream stream(file, std::ios::binary);
    if (!stream || stat(file.c_str(), &status) != 0) return false;
    if (status.st_size == 0) return true;  // Archives don't hold empty files.
    if (status.st_size > largestElement) {
        logError("Error: %s is too large for an archive", path.c_str());
        return false;
    }
    Data content = Data::allocate(status.st_size);
    if (!content.getBytes() || !stream.read(reinterpret_cast<char*>(content.getBytes()), status.st_size)) return false;

    Element element;
    element.name = "\\" + path;
    std::ranges::replace(element.name, '/', '\\');
    element.entry.id = hashFileName(element.name);
    element.entry.size = static_cast<uint32_t>(content.getSize());
    element.time = static_cast<uint32_t>(status.st_mtime);
    element.crc = checksum(content);
    if (element.entry.id == 0 || _elements.contains(element.entry.id)) {
        logError("Error: %s has the same id %X!", path.c_str(), element.entry.id);
        return false;
    }
    element.bytes = packed(content);
    const bool isPacked = !element.bytes.isNull();
    if (!isPacked) element.bytes = std::move(content);
    element.entry.stored =
        static_cast<uint32_t>(element.bytes.getSize()) | (isPacked ? PakIndexEntry::COMPRESSED : PakIndexEntry::PLAIN);
    addElement(std::move(element));
    return true;
}

bool PakWriter::addFolder(const std::string& folder) {
    std::error_code error;
    bool complete = true;
    for (const fs::directory_entry& file : fs::recursive_directory_iterator(folder, error)) {
        const std::string ending = lowerCase(file.path().extension().string());
        if (!file.is_regular_file() || ending.empty() || ending == ".scc") continue;
        complete &= addFile(folder, fs::relative(file.path(), folder).string());
    }
    return complete && !error;
}

// --- Saving ---

static bool writeArchive(std::ofstream& file, const PakWriter::Elements& elements, PakHeader& header) {
    const auto write = [&file](const void* bytes, size_t size) {
        return static_cast<bool>(file.write(static_cast<const char*>(bytes), static_cast<std::streamsize>(size)));
    };
    std::vector<PakIndexEntry> index;
    uint64_t offset = sizeof header;
    if (!write(&header, sizeof header)) return false;
    for (const auto& [id, element] : elements) {
        const Data stored = element.loadStored();
        if (stored.getSize() != element.entry.storedSize() || !write(stored.getBytes(), stored.getSize())) return false;
        index.push_back(element.entry);
        index.back().offset = static_cast<uint32_t>(offset);
        offset += stored.getSize();
        if (offset > UINT32_MAX) return false;
    }
    const size_t indexSize = index.size() * sizeof(PakIndexEntry);
    header.count = static_cast<uint32_t>(index.size());
    header.indexOffset = static_cast<uint32_t>(offset);
    header.dataOffset = sizeof header;
    header.indexCrc =
        static_cast<uint32_t>(crc32(0, reinterpret_cast<const Bytef*>(index.data()), static_cast<uInt>(indexSize)));
    header.saveTime = static_cast<uint32_t>(std::time(nullptr));
    return write(index.data(), indexSize) && file.seekp(0) && write(&header, sizeof header) && file.flush();
}

bool PakWriter::save(const std::string& path) const {
    const std::string fresh = path + ".new";
    PakHeader header{{'P', 'A', 'C', 'K'}, 0, 0, 0, 0, 0, {}};
    std::error_code error;
    std::ofstream file(fresh, std::ios::binary);
    const bool written = _elements.size() <= mostElements && writeArchive(file, _elements, header);
    file.close();
    if (written && file) fs::rename(fresh, path, error);
    if (written && file && !error) return replaceFile(path + ".txt", nameTable(_elements, header));
    logError("Error: Cannot write the archive %s", path.c_str());
    fs::remove(fresh, error);
    return false;
}

}  // namespace engine

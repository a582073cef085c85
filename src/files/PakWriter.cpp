#include "files/PakWriter.h"

#include <sys/stat.h>
#include <zlib.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>

#include "base/StringUtils.h"
#include "base/localTime.h"
#include "base/log.h"
#include "files/PakArchive.h"
#include "files/fileHash.h"
#include "files/packing.h"
#include "files/plainFiles.h"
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
    Data content = PakArchive::decode(entry, loadStored());
    return crc == 0 || crc == checksum(content) ? std::move(content) : Data();
}

// --- The text file beside an archive ---

static std::string dateText(uint32_t time) {
    return localTimeText("%Y-%-m-%-d %-H:%-M:%-S", time);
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

/// How the table's first line ends: it ties the table to one saving of the archive.
static std::string stampOf(const PakHeader& header) {
    return StringUtils::format("\tPakTimeSave:%x\tCRC:%x", header.saveTime, header.indexCrc);
}

/// Gives the elements their names, times and checksums.
static void readNames(const std::string& path, const PakHeader& header, PakWriter::Elements& elements) {
    const auto lines = readLines(path + ".txt");
    if (!lines || lines->size() < 2) return;
    // A table left from another saving still knows names, but its checksums would hide changes.
    const bool isCurrent = lines->front().ends_with(stampOf(header));
    for (const std::string& line : std::span(*lines).subspan(2)) {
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
        element.time = timeOf(columns[2]);
        element.name = columns[3];
        if (!isCurrent) continue;
        element.crc = static_cast<uint32_t>(std::strtoul(columns[7].c_str(), nullptr, 16));
    }
}

static std::string nameTable(const PakWriter::Elements& elements, const PakHeader& header) {
    std::string text = StringUtils::format("TotalFile:%u\tPakTime:%s%s\r\n", header.count,
                                           dateText(header.saveTime).c_str(), stampOf(header).c_str());
    text += "Index\tID\tTime\tFileName\tSize\tInPakSize\tComprFlag\tCRC\r\n";
    int index = 0;
    for (const auto& [id, element] : elements) {
        const PakIndexEntry& entry = element.entry;
        text +=
            StringUtils::format("%d\t%x\t%s\t%.127s\t%u\t%u\t%x\t%x\r\n", index++, id, dateText(element.time).c_str(),
                                element.name.c_str(), entry.size, entry.storedSize(), entry.stored >> 27, element.crc);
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
    readNames(path, archive->header(), elements);
    return true;
}

void PakWriter::addElement(Element element) {
    _elements[element.entry.id] = std::move(element);
}

/// Packed when that makes it smaller.
static void store(Data content, PakWriter::Element& element) {
    Data packed = encodeContent(content.text(), CCf_GetDecompressMode());
    const bool isSmaller = !packed.isNull() && packed.getSize() < content.getSize();
    element.entry.size = static_cast<uint32_t>(content.getSize());
    element.crc = checksum(content);
    element.bytes = std::move(isSmaller ? packed : content);
    element.entry.stored =
        static_cast<uint32_t>(element.bytes.getSize()) | (isSmaller ? PakIndexEntry::COMPRESSED : PakIndexEntry::PLAIN);
}

static bool refuse(const std::string& path, const char* reason) {
    logError("Error: %s %s", path.c_str(), reason);
    return false;
}

bool PakWriter::addFile(const std::string& folder, const std::string& path) {
    if (_elements.size() >= mostElements) {
        logError("Error: The elem file count in a single pak has reach %d!", static_cast<int>(mostElements));
        return false;
    }
    const std::string fullPath = fs::path(folder) / path;
    CCAloneFile file;
    struct stat status {};
    if (!file.Open(fullPath, "rb") || stat(fullPath.c_str(), &status) != 0) return refuse(path, "can't be read");
    if (status.st_size == 0) return true;  // Archives don't hold empty files.
    if (status.st_size > largestElement) return refuse(path, "is too large for an archive");
    Data content = file.TakeContent();
    if (content.isNull()) return refuse(path, "can't be read");

    Element element;
    element.name = "\\" + path;
    std::ranges::replace(element.name, '/', '\\');
    element.entry.id = hashFileName(path);
    element.time = static_cast<uint32_t>(status.st_mtime);
    if (element.entry.id == 0 || _elements.contains(element.entry.id)) {
        logError("Error: %s has the same id %X!", path.c_str(), element.entry.id);
        return false;
    }
    store(std::move(content), element);
    addElement(std::move(element));
    return true;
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

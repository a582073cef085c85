#pragma once

#include <map>
#include <memory>
#include <string>

#include "base/Data.h"
#include "files/pakFormat.h"

namespace engine {

class PakArchive;

/// Puts a "PACK" archive together from files and from elements of other archives.
///
/// Beside the archive lies a text file of the same name with ".txt" behind it, which tells what the archive itself
/// doesn't know: each element's path, its time and its checksum.
class PakWriter {
public:
    struct Element {
        PakIndexEntry entry{};
        /// As the text file has it, with "\" before each part; empty when there was none.
        std::string name;
        uint32_t time = 0;  // Seconds since 1970.
        uint32_t crc = 0;   // Of the decoded content; 0 when nobody knows.
        /// Where the stored bytes are: in another archive, or here.
        std::shared_ptr<const PakArchive> archive;
        Data bytes;

        /// The buffer is null when the archive is damaged there.
        Data loadStored() const;
        /// Decoded; null too when that doesn't fit its checksum.
        Data load() const;
    };
    using Elements = std::map<uint32_t, Element>;

    /// All that an archive holds, by id; false when it can't be read.
    static bool readElements(const std::string& path, Elements& elements);

    const Elements& getElements() const { return _elements; }
    /// Replaces one with the same id.
    void addElement(Element element);
    /// A file below the folder. False when it can't be read, is too large, or another path has the same id.
    bool addFile(const std::string& folder, const std::string& path);

    /// Whatever happens on the way, the old archive or the new one is there.
    bool save(const std::string& path) const;

private:
    Elements _elements;
};

}  // namespace engine

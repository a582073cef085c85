#include "files/pakTools.h"

#include <algorithm>
#include <filesystem>

#include "base/log.h"
#include "files/PakWriter.h"
#include "files/leavesItsFolder.h"
#include "files/replaceFile.h"

namespace fs = std::filesystem;

namespace engine {

bool PackCombin(const std::string& target, const std::string& source) {
    PakWriter::Elements present, added;
    if (!PakWriter::readElements(target, present)) {
        log("ERROR : Open package [%s] failed!", target.c_str());
        return false;
    }
    if (!PakWriter::readElements(source, added)) {
        log("ERROR : Open package [%s] failed!", source.c_str());
        return false;
    }
    PakWriter writer;
    for (auto* elements : {&present, &added}) {
        for (auto& [id, element] : *elements) writer.addElement(std::move(element));
    }
    if (!writer.save(target)) {
        log("ERROR : combin [%s] to [%s] has been interrupt!", source.c_str(), target.c_str());
        return false;
    }
    const auto growth = static_cast<int>(writer.getElements().size() - present.size());
    log("SUCCESS : %d elems from [%s] have been added to [%s]", growth, source.c_str(), target.c_str());
    return true;
}

bool packFolder(const std::string& target, const std::string& folder) {
    PakWriter writer;
    if (!writer.addFolder(folder)) {
        log("ERROR : Add folder to package failed!");
        return false;
    }
    if (!writer.save(target)) {
        log("ERROR : Create package [%s] failed!", target.c_str());
        return false;
    }
    log("SUCCESS : Pack [%s] Folder to [%s] finished, Total %d files", folder.c_str(), target.c_str(),
        static_cast<int>(writer.getElements().size()));
    return true;
}

bool unpackAll(const std::string& archive, const std::string& folder) {
    PakWriter::Elements elements;
    if (!PakWriter::readElements(archive, elements)) {
        log("ERROR : Open package [%s] failed!", archive.c_str());
        return false;
    }
    int written = 0;
    for (const auto& [id, element] : elements) {
        std::string name = element.name.substr(std::min(element.name.size(), element.name.find_first_not_of("\\/")));
        std::ranges::replace(name, '\\', '/');
        const fs::path file = fs::path(folder) / name;
        const Data content = element.load();
        std::error_code error;
        fs::create_directories(file.parent_path(), error);
        if (!name.empty() && !leavesItsFolder(name) && !content.isNull() &&
            replaceFile(file.string(), content.text())) {
            written++;
        } else {
            log("ERROR : Unpak file [%s] from package [%s] failed!", name.c_str(), archive.c_str());
        }
    }
    if (written != std::ssize(elements)) return false;
    log("SUCCESS : Unpak %d files from package [%s]", written, archive.c_str());
    return true;
}

static bool readAll(const std::vector<std::string>& archives, PakWriter::Elements& elements) {
    for (const std::string& archive : archives) {
        PakWriter::Elements more;
        if (!PakWriter::readElements(archive, more)) {
            log("ERROR : Can't Open pack file [%s]!", archive.c_str());
            return false;
        }
        elements.merge(more);
    }
    return true;
}

static bool isSame(const PakWriter::Element& one, const PakWriter::Element& other) {
    if (one.entry.size != other.entry.size) return false;
    if (one.crc != 0 && other.crc != 0) return one.crc == other.crc;
    return one.entry.stored == other.entry.stored && one.loadStored().text() == other.loadStored().text();
}

bool packPatch(const std::string& target, const std::vector<std::string>& oldArchives,
               const std::vector<std::string>& newArchives) {
    PakWriter::Elements before, after;
    if (!readAll(oldArchives, before) || !readAll(newArchives, after)) return false;
    PakWriter patch;
    for (auto& [id, element] : after) {
        const auto old = before.find(id);
        if (old == before.end() || !isSame(old->second, element)) patch.addElement(std::move(element));
    }
    if (!patch.save(target)) {
        log("ERROR : Create package [%s] failed!", target.c_str());
        return false;
    }
    log("SUCCESS : Scaned %d elem-files and packed %d into package [%s]", static_cast<int>(after.size()),
        static_cast<int>(patch.getElements().size()), target.c_str());
    return true;
}

}  // namespace engine

#include "files/pakTools.h"

#include <algorithm>
#include <filesystem>
#include <set>
#include <vector>

#include "base/log.h"
#include "files/CCEncryptFile.h"
#include "files/CCIniFile.h"
#include "files/PakWriter.h"
#include "files/fileHash.h"
#include "files/leavesItsFolder.h"
#include "files/lowerCase.h"
#include "files/packing.h"
#include "files/plainFiles.h"
#include "files/replaceFile.h"
#include "files/withSlashes.h"

namespace fs = std::filesystem;

namespace engine {

static bool openPak(const std::string& archive, PakWriter::Elements& elements) {
    if (PakWriter::readElements(archive, elements)) return true;
    log("ERROR : Open package [%s] failed!", archive.c_str());
    return false;
}

static bool createPak(const PakWriter& writer, const std::string& target) {
    if (writer.save(target)) return true;
    log("ERROR : Create package [%s] failed!", target.c_str());
    return false;
}

/// Makes the folders on the way too.
static bool writeBelow(const fs::path& file, std::string_view content) {
    std::error_code error;
    fs::create_directories(file.parent_path(), error);
    return replaceFile(file, content);
}

/// No member's name begins with a slash.
static std::string memberName(const std::string& element) {
    std::string name = withSlashes(element);
    return name.erase(0, name.find_first_not_of('/'));
}

bool PackCombin(const std::string& target, const std::string& source) {
    PakWriter::Elements present, added;
    if (!openPak(target, present) || !openPak(source, added)) return false;
    PakWriter writer;
    for (auto* elements : {&present, &added}) {
        for (auto& [id, element] : *elements) writer.addElement(std::move(element));
    }
    if (added.empty() || !writer.save(target)) {
        log("ERROR : combin [%s] to [%s] has been interrupt!", source.c_str(), target.c_str());
        return false;
    }
    const auto growth = static_cast<int>(writer.getElements().size() - present.size());
    log("SUCCESS : %d elems from [%s] have been added to [%s]", growth, source.c_str(), target.c_str());
    return true;
}

// --- From folders ---

/// The files that a game is to get, by their paths below the folder; links count as what they lead to.
static bool listResources(const std::string& folder, std::set<std::string>& paths) {
    std::error_code error;
    fs::recursive_directory_iterator file(folder, fs::directory_options::follow_directory_symlink, error);
    for (; !error && file != end(file); file.increment(error)) {
        const bool isFile = file->is_regular_file(error);
        if (error) break;
        if (!isFile) continue;
        const std::string path = file->path().lexically_relative(folder);
        const std::string ending = lowerCase(file->path().extension().string());
        if (ending.empty() || ending == ".scc" || fs::is_empty(file->path(), error)) {
            log("Left out: %s", path.c_str());
        } else {
            paths.insert(path);
        }
    }
    if (error)
        log("ERROR : %s: %s", (file != end(file) ? file->path().c_str() : folder.c_str()), error.message().c_str());
    return !error;
}

static void logPacked(const std::string& target, const std::string& folder, size_t count) {
    log("SUCCESS : Pack [%s] Folder to [%s] finished, Total %zu files", folder.c_str(), target.c_str(), count);
}

bool packFolder(const std::string& target, const std::string& folder) {
    std::set<std::string> paths;
    PakWriter writer;
    const auto add = [&](const std::string& path) { return writer.addFile(folder, path); };
    if (!listResources(folder, paths) || !std::ranges::all_of(paths, add)) {
        log("ERROR : Add folder to package failed!");
        return false;
    }
    if (!createPak(writer, target)) return false;
    logPacked(target, folder, writer.getElements().size());
    return true;
}

bool encipherFolder(const std::string& target, const std::string& folder) {
    std::set<std::string> paths;
    if (!listResources(folder, paths)) return false;
    std::set<uint32_t> ids;
    for (const std::string& path : paths) {
        if (!ids.insert(hashFileName(path)).second) {
            log("Error: %s has the same id %X!", path.c_str(), hashFileName(path));
            return false;
        }
        const std::optional<std::string> content = readPlainFile(fs::path(folder) / path);
        const std::string file = content ? CCEncryptFile::encipher(*content, CCf_GetDecompressMode()) : "";
        if (file.empty() || !writeBelow(fs::path(target) / hashedFileName(path), file)) {
            log("ERROR : Encipher file [%s] to [%s] failed!", path.c_str(), target.c_str());
            return false;
        }
    }
    logPacked(target, folder, paths.size());
    return true;
}

// --- Back into files ---

static bool writeElement(const PakWriter::Element& element, const fs::path& file) {
    const Data content = element.load();
    return !content.isNull() && writeBelow(file, content.text());
}

static bool logNotUnpacked(const std::string& archive, const std::string& name) {
    log("ERROR : Unpak file [%s] from package [%s] failed!", name.c_str(), archive.c_str());
    return false;
}

bool unpackElement(const std::string& archive, const std::string& name, const std::string& file) {
    PakWriter::Elements elements;
    if (!openPak(archive, elements)) return false;
    const auto found = elements.find(hashFileName(name));
    if (found == elements.end() || !writeElement(found->second, file)) return logNotUnpacked(archive, name);
    log("SUCCESS : Unpak file [%s] from package [%s]", name.c_str(), archive.c_str());
    return true;
}

bool unpackAll(const std::string& archive, const std::string& folder) {
    PakWriter::Elements elements;
    if (!openPak(archive, elements)) return false;
    bool complete = true;
    for (const auto& [id, element] : elements) {
        const std::string name = memberName(element.name);
        // The text file cuts long names.
        const bool isItsName = hashFileName(name) == id && !leavesItsFolder(name);
        if (!isItsName || !writeElement(element, fs::path(folder) / name)) complete = logNotUnpacked(archive, name);
    }
    if (complete) log("SUCCESS : Unpak %zu files from package [%s]", elements.size(), archive.c_str());
    return complete;
}

// --- Patches ---

static std::vector<std::string> listedArchives(const std::string& listPath) {
    CCIniFile list;
    if (!list.OpenFile(listPath)) return {};
    const auto pathOf = [&](const std::string& key) { return memberName(list.GetString("Package", key, "")); };
    const fs::path folder = fs::path(listPath).parent_path() / pathOf("Path");
    std::vector<std::string> archives;
    for (std::string name; !(name = pathOf(std::to_string(archives.size()))).empty();)
        archives.push_back(folder / name);
    return archives;
}

static bool readSet(const std::string& set, PakWriter::Elements& elements) {
    std::vector<std::string> archives;
    if (lowerCase(set).ends_with(".ini")) archives = listedArchives(set);
    if (archives.empty()) archives = {set};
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

bool packPatch(const std::string& target, const std::string& oldSet, const std::string& newSet) {
    PakWriter::Elements before, after;
    if (!readSet(oldSet, before) || !readSet(newSet, after)) return false;
    PakWriter patch;
    for (auto& [id, element] : after) {
        const auto old = before.find(id);
        if (old == before.end() || !isSame(old->second, element)) patch.addElement(std::move(element));
    }
    if (!createPak(patch, target)) return false;
    log("SUCCESS : Scaned %d elem-files and packed %d into package [%s]", static_cast<int>(after.size()),
        static_cast<int>(patch.getElements().size()), target.c_str());
    return true;
}

}  // namespace engine

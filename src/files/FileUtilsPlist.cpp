#include "files/FileUtils.h"
#include "files/plist.h"
#include "files/replaceFile.h"

namespace engine {

// A list of the other kind gives an empty one.

ValueMap FileUtils::getValueMapFromFile(const std::string& name) {
    return std::move(readPlist(getDataFromFile(name).text()).asValueMap());
}

ValueMap FileUtils::getValueMapFromFullPath(const std::string& path) {
    return std::move(readPlist(getDataFromFile(path, true).text()).asValueMap());
}

ValueVector FileUtils::getValueVectorFromFile(const std::string& name) {
    return std::move(readPlist(getDataFromFile(name).text()).asValueVector());
}

ValueMap FileUtils::getValueMapFromData(const char* bytes, int size) {
    return size > 0 ? std::move(readPlist({bytes, static_cast<size_t>(size)}).asValueMap()) : ValueMap();
}

bool FileUtils::writeValueMapToFile(const ValueMap& map, const std::string& path) {
    return replaceFile(path, plistText(map));
}

void FileUtils::setFilenameLookupDictionary(const ValueMap& dictionary) {
    const std::unique_lock lock(_settingsMutex);
    _filenameLookup.clear();
    for (const auto& [name, other] : dictionary) _filenameLookup[name] = other.asString();
    forgetPaths();
}

void FileUtils::loadFilenameLookupDictionaryFromFile(const std::string& name) {
    ValueMap plist = getValueMapFromFile(name);
    if (plist["metadata"].asValueMap()["version"].asInt() != 1) return;
    setFilenameLookupDictionary(plist["filenames"].asValueMap());
}

}  // namespace engine

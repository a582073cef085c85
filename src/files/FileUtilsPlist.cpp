#include "files/DictMaker.h"
#include "files/FileUtils.h"
#include "files/plist.h"
#include "files/replaceFile.h"

namespace engine {

static Value readLenient(const Data& bytes) {
    Value value = readPlist(bytes.text());
    return value.isNull() ? DictMaker::valueOf(bytes.text()) : std::move(value);
}

// A list of the other kind gives an empty one.

ValueMap FileUtils::getValueMapFromFile(const std::string& name) {
    return std::move(readLenient(getDataFromFile(name)).asValueMap());
}

ValueMap FileUtils::getValueMapFromFullPath(const std::string& path) {
    return std::move(readLenient(getDataFromFile(path, true)).asValueMap());
}

ValueVector FileUtils::getValueVectorFromFile(const std::string& name) {
    return std::move(readLenient(getDataFromFile(name)).asValueVector());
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

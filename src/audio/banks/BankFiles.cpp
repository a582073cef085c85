#include "audio/banks/BankFiles.h"

#include "files/FileUtils.h"

namespace engine::wwise {

void BankFiles::addBasePath(std::string path) {
    if (!path.empty() && !path.ends_with('/')) path += '/';
    std::erase(_basePaths, path);
    _basePaths.insert(_basePaths.begin(), std::move(path));
}

std::optional<Data> BankFiles::read(const std::string& name) const {
    std::vector<std::string> places;
    for (const std::string& path : _basePaths) {
        if (!_language.empty()) places.push_back(path + _language + "/" + name);
        places.push_back(path + name);
    }
    places.push_back(name);

    FileUtils* files = FileUtils::getInstance();
    for (const std::string& place : places) {
        Data content = files->getDataFromFile(place);
        if (!content.isNull() || files->isFileExist(place)) return content;
    }
    return std::nullopt;
}

}  // namespace engine::wwise

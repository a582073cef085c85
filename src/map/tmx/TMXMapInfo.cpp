#include "map/tmx/TMXMapInfo.h"

#include "files/FileUtils.h"
#include "files/folderOf.h"
#include "map/tmx/TMXReader.h"

namespace engine {

std::optional<TMXMapInfo> TMXMapInfo::create(const std::string& file) {
    FileUtils* files = FileUtils::getInstance();
    const std::string path = files->fullPathForFilename(file);
    return TMXReader(folderOf(path), path).read(files->getDataFromFile(path).text());
}

std::optional<TMXMapInfo> TMXMapInfo::createFromString(std::string_view text, const std::string& resourcePath) {
    return TMXReader(resourcePath.empty() ? "" : resourcePath + "/", "").read(text);
}

}  // namespace engine

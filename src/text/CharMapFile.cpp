#include "text/CharMapFile.h"

#include "files/FileUtils.h"
#include "files/folderOf.h"

namespace engine {

CharMapFile::CharMapFile(const std::string& plist) {
    FileUtils* files = FileUtils::getInstance();
    const std::string path = files->fullPathForFilename(plist);
    ValueMap values = files->getValueMapFromFile(path);
    imageFile = folderOf(path) + values["textureFilename"].asString();
    itemWidth = values["itemWidth"].asInt();
    itemHeight = values["itemHeight"].asInt();
    startChar = values["firstChar"].asInt();
}

}  // namespace engine

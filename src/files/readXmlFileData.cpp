#include "files/readXmlFileData.h"

#include "files/FileUtils.h"

namespace engine {

std::vector<char> readXmlFileData(const std::string& path) {
    const Data data = FileUtils::getInstance()->getDataFromFile(path, true);
    std::vector<char> text(data.getBytes(), data.getBytes() + data.getSize());
    text.push_back('\0');
    return text;
}

}  // namespace engine

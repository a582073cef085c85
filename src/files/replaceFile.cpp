#include "files/replaceFile.h"

#include "files/FileReplacement.h"

namespace engine {

bool replaceFile(const std::string& path, std::string_view content, unsigned permissions) {
    FileReplacement file(path, permissions);
    return file.write(content) && file.finish();
}

}  // namespace engine

#include "files/CCPackFile.h"

#include "files/pakFormat.h"

namespace engine {

bool CCPackFile::Open(const std::string& path) {
    Close();
    if (!PakSet::findElement(path, _element)) return false;
    _size = _element.entry->size;
    return true;
}

void CCPackFile::Close() {
    DecodedFile::Close();
    _element = {};
}

}  // namespace engine

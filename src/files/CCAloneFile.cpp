#include "files/CCAloneFile.h"

#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

#include "base/log.h"

namespace engine {

bool CCAloneFile::Open(const std::string& path, const char* mode) {
    Close();
    if (path.size() >= MAX_PATH) {
        logError("AloneFile Open FileName:%s exceed MAX_PATH", path.c_str());
        return false;
    }
    _file = fopen(path.c_str(), mode);
    return _file != nullptr;
}

bool CCAloneFile::Create(const std::string& path) {
    Close();
    if (path.size() >= MAX_PATH) {
        logError("AloneFile Create FileName:%s exceed MAX_PATH", path.c_str());
        return false;
    }
    _file = fopen(path.c_str(), "wb+");
    return _file != nullptr;
}

int64_t CCAloneFile::Read(void* destination, int64_t length) {
    return _file && length > 0 ? fread(destination, 1, length, _file) : 0;
}

int64_t CCAloneFile::Write(const void* source, int64_t length) {
    return _file && length > 0 ? fwrite(source, 1, length, _file) : 0;
}

int64_t CCAloneFile::Seek(int64_t offset, int whence) {
    if (!_file) return -1;
    if (fseeko(_file, offset, whence) == 0) return ftello(_file);
    logError("Alone file seek error!");
    return -1;
}

int64_t CCAloneFile::Tell() const {
    return _file ? ftello(_file) : -1;
}

int64_t CCAloneFile::Size() const {
    if (!_content.isNull()) return _content.getSize();
    struct stat status;
    // What is written but still in the stream's buffer counts too.
    return _file && fflush(_file) == 0 && fstat(fileno(_file), &status) == 0 ? status.st_size : 0;
}

void CCAloneFile::Close() {
    _content.clear();
    if (_file) fclose(_file);
    _file = nullptr;
}

bool CCAloneFile::ReadAt(int64_t offset, void* destination, int64_t length) const {
    auto* to = static_cast<char*>(destination);
    while (_file && length > 0) {
        const ssize_t count = pread(fileno(_file), to, length, offset);
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) return false;
        to += count;
        offset += count;
        length -= count;
    }
    return _file != nullptr;
}

const unsigned char* CCAloneFile::GetBuffer() {
    if (_content.isNull() && readContent()) fseeko(_file, 0, SEEK_END);
    return _content.getBytes();
}

Data CCAloneFile::TakeContent() {
    if (_content.isNull()) readContent();
    Data content = std::move(_content);
    Close();
    return content;
}

bool CCAloneFile::readContent() {
    const int64_t size = Size();
    Data content = size > 0 ? Data::allocate(size) : Data();
    if (!content.getBytes() || !ReadAt(0, content.getBytes(), size)) return false;
    _content = std::move(content);
    return true;
}

}  // namespace engine

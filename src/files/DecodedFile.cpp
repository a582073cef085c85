#include "files/DecodedFile.h"

#include <algorithm>
#include <cstring>

namespace engine {

int64_t DecodedFile::Read(void* destination, int64_t length) {
    const unsigned char* content = GetBuffer();
    const int64_t count = content ? std::clamp<int64_t>(length, 0, _size - _position) : 0;
    if (count > 0) std::memcpy(destination, content + _position, count);
    _position += count;
    return count;
}

int64_t DecodedFile::Seek(int64_t offset, int whence) {
    const int64_t from[] = {0, _position, _size};
    if (whence < 0 || whence > 2) return _position;
    // A far offset must not overflow on its way to the nearer end.
    const int64_t start = from[whence];
    return _position = start + std::clamp(offset, -start, _size - start);
}

void DecodedFile::Close() {
    _content.clear();
    _size = _position = 0;
}

const unsigned char* DecodedFile::GetBuffer() {
    if (!_content.getBytes()) _content = Decode();
    return _content.getBytes();
}

Data DecodedFile::TakeContent() {
    GetBuffer();
    Data content = std::move(_content);
    Close();
    return content;
}

}  // namespace engine

#pragma once

#include <climits>
#include <cstdint>

#include "base/Data.h"
#include "files/CCRefObject.h"

namespace engine {

/// Paths of the resource layer are shorter than this: the system opens no longer ones.
constexpr size_t MAX_PATH = PATH_MAX;

/// One opened resource, whatever holds it: a plain file, an enciphered one or an element of an archive.
/// One thread at a time uses it.
class ICCFile : public CCRefObject {
public:
    /// Gives the number of bytes read: fewer at the end, 0 past it.
    virtual int64_t Read(void* destination, int64_t length) = 0;
    /// Read-only kinds write nothing and give 0.
    virtual int64_t Write(const void* source, int64_t length) = 0;
    /// From the start (0), the position (1) or the end (2). Gives the new position.
    virtual int64_t Seek(int64_t offset, int whence) = 0;
    virtual int64_t Tell() const = 0;
    virtual int64_t Size() const = 0;
    virtual void Close() = 0;

    /// The whole content, valid until the file is closed; null when it can't be read.
    virtual const unsigned char* GetBuffer() = 0;
    /// Hands the whole content over and closes the file. A zero byte follows the content.
    virtual Data TakeContent() = 0;
};

}  // namespace engine

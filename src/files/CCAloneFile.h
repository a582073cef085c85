#pragma once

#include <cstdio>
#include <string>

#include "files/ICCFile.h"

namespace engine {

/// A plain file on the disk.
class CCAloneFile : public ICCFile {
public:
    ~CCAloneFile() override { Close(); }

    bool Open(const std::string& path, const char* mode);
    /// Makes the file anew, for reading and writing.
    bool Create(const std::string& path);

    int64_t Read(void* destination, int64_t length) override;
    int64_t Write(const void* source, int64_t length) override;
    int64_t Seek(int64_t offset, int whence) override;
    int64_t Tell() const override;
    int64_t Size() const override;
    void Close() override;
    const unsigned char* GetBuffer() override;
    Data TakeContent() override;

    /// Reads all of a stretch of the file without moving the position, so several threads may do it at once.
    bool ReadAt(int64_t offset, void* destination, int64_t length) const;

private:
    bool readContent();

    FILE* _file = nullptr;
    Data _content;
};

}  // namespace engine

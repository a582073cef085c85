#pragma once

#include "files/ICCFile.h"

namespace engine {

/// A read-only file that is decoded as a whole and then read from memory.
class DecodedFile : public ICCFile {
public:
    int64_t Read(void* destination, int64_t length) override;
    int64_t Write(const void*, int64_t) override { return 0; }
    int64_t Seek(int64_t offset, int whence) override;
    int64_t Tell() const override { return _position; }
    int64_t Size() const override { return _size; }
    void Close() override;
    const unsigned char* GetBuffer() override;
    Data TakeContent() override;

protected:
    /// For files that are decoded only when somebody reads them.
    virtual Data Decode() { return {}; }

    int64_t _size = 0;
    Data _content;

private:
    int64_t _position = 0;
};

}  // namespace engine

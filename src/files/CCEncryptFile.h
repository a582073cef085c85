#pragma once

#include <string>

#include "files/DecodedFile.h"

namespace engine {

/// A resource stored enciphered: the letters "QZ" and a zero byte, the packing mode (1 byte), the decoded and the
/// packed size (4 bytes each) and the packed content. It is decoded when it is opened.
class CCEncryptFile : public DecodedFile {
public:
    /// 1 when open, 0 when damaged or missing, -1 when it is no enciphered file.
    int Open(const std::string& path);
    /// The same for a file's bytes.
    int OpenFromMemory(const void* bytes, size_t size);

    /// The bytes of such a file; empty when the content can't be packed.
    static std::string encipher(std::string_view content, uint8_t mode);

private:
    int decode(Data file);
};

}  // namespace engine

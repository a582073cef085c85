#pragma once

#include <string>

#include "files/DecodedFile.h"
#include "files/PakSet.h"

namespace engine {

/// An element of an open archive, decoded when somebody reads it.
class CCPackFile : public DecodedFile {
public:
    bool Open(const std::string& path);
    void Close() override;

protected:
    Data Decode() override { return PakSet::loadElement(_element); }

private:
    PakElementHandle _element;
};

}  // namespace engine

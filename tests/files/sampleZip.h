#pragma once

#include <string>

#include "base/base64.h"

/// An archive of "a.txt", the ten digits 30 times over and deflated, and "images/b", the stored text "test".
inline std::string sampleZip() {
    const std::string text =
        "UEsDBBQAAAAIAAAAIQD0t1TAEQAAACwBAAAFAAAAYS50eHQzMDQyNjE1M7ewNBhlEWABAFBLAwQUAAAAAAAAACEADH5/"
        "2AQAAAAEAAAACAAAAGlt"
        "YWdlcy9idGVzdFBLAQIUAxQAAAAIAAAAIQD0t1TAEQAAACwBAAAFAAAAAAAAAAAAAACAAQAAAABhLnR4dFBLAQIUAxQAAAAAAAAAIQAMfn/"
        "YBAAA"
        "AAQAAAAIAAAAAAAAAAAAAACAATQAAABpbWFnZXMvYlBLBQYAAAAAAgACAGkAAABeAAAAAAA=";
    engine::Data zip;
    unsigned char* bytes;
    const int64_t length =
        engine::base64Decode(reinterpret_cast<const unsigned char*>(text.data()), text.size(), &bytes);
    zip.fastSet(bytes, length);
    return std::string(zip.text());
}

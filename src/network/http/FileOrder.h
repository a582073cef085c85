#pragma once

#include <cstdint>
#include <string>

#include "network/http/TransferOptions.h"

namespace engine::network {

/// A file to download.
struct FileOrder {
    TransferOptions options;
    std::string folder;
    /// When empty, the server or the URL names the file.
    std::string name;
    /// Bytes a second; below 1 no limit.
    int64_t maxSpeed = -1;
};

}  // namespace engine::network

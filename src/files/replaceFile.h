#pragma once

#include <string>
#include <string_view>

namespace engine {

/// Puts the content in place of the file at once: whatever happens on the way, the old file or the new one is there.
bool replaceFile(const std::string& path, std::string_view content, unsigned permissions = 0666);

}  // namespace engine

#pragma once

#include <string>

#include "base/Configuration.h"
#include "files/FileUtils.h"

namespace engine {

/// Adds a property list's settings to the Configuration. A file that is missing or of another kind changes nothing.
inline void loadConfigFile(const std::string& name) {
    Configuration::getInstance()->loadConfig(FileUtils::getInstance()->getValueMapFromFile(name));
}

}  // namespace engine

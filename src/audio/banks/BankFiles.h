#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Data.h"

namespace engine::wwise {

/// Where banks and their sounds are looked for. A worker gets a copy.
class BankFiles {
public:
    void addBasePath(std::string path);
    void setLanguage(const std::string& language) { _language = language; }

    /// Under each base path, the latest first, in the language's folder and then beside it; at last the resource.
    std::optional<Data> read(const std::string& name) const;

private:
    std::vector<std::string> _basePaths;  // The latest first; each is empty or ends in "/".
    std::string _language;
};

}  // namespace engine::wwise

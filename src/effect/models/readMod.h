#pragma once

#include <string>

namespace engine {

class CGetInfo;
class CModReader;

/// Fills the description from a text of any version. Its folders lie under the root.
bool readMod(CGetInfo& input, const std::string& root, CModReader& mod);

}  // namespace engine

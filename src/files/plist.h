#pragma once

#include <string>
#include <string_view>

#include "base/Value.h"

namespace engine {

/// The value of an XML or binary property list: a MAP or a VECTOR, NONE when it is neither or damaged.
/// Booleans are INTEGER, reals DOUBLE; dates and data are left out. An XML list may be careless: what makes sense is
/// read.
Value readPlist(std::string_view bytes);

/// Does the file describe a particle system? Other property lists hold frames or settings.
bool IsParticlePlist(const std::string& name);

/// An XML property list. Values that such a list can't hold are left out.
std::string plistText(const ValueMap& map);

}  // namespace engine

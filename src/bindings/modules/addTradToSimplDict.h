#pragma once

#include "base/Ref.h"

namespace engine {

/// Extends the dictionary of Chinese variants by a script's list: pairs of packed UTF-8 characters, or whole numbers
/// with the traditional GBK code above the simplified one. The first bad item is reported and ends it with false.
bool addTradToSimplDict(PyObject* list, bool isUtf8);

}  // namespace engine

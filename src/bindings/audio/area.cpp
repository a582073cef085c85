#include "bindings/ScriptArea.h"

namespace engine {

ScriptArea audioArea() {
    return {};
}

}  // namespace engine

#include "bindings/ScriptArea.h"

namespace engine {

ScriptArea particle3dArea() {
    return {};
}

}  // namespace engine

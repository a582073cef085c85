#include "bindings/ScriptArea.h"

namespace engine {

ScriptArea skeletonArea() {
    return {};
}

}  // namespace engine

#include "bindings/ScriptArea.h"

namespace engine {

ScriptArea animationArea() {
    return {};
}

}  // namespace engine

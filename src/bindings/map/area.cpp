#include "bindings/ScriptArea.h"

namespace engine {

ScriptArea mapArea() {
    return {};
}

}  // namespace engine

#include "bindings/ScriptArea.h"

namespace engine {

ScriptArea effectArea() {
    return {};
}

}  // namespace engine

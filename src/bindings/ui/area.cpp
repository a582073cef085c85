#include "bindings/ScriptArea.h"

namespace engine {

ScriptArea uiArea() {
    return {};
}

}  // namespace engine

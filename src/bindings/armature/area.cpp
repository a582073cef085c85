#include "bindings/ScriptArea.h"

namespace engine {

ScriptArea armatureArea() {
    return {};
}

}  // namespace engine

#include "bindings/ScriptArea.h"

namespace engine {

ScriptArea networkArea() {
    return {};
}

}  // namespace engine

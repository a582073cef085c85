#include "bindings/ScriptArea.h"

namespace engine {

ScriptArea servicesArea() {
    return {};
}

}  // namespace engine

#include "bindings/ScriptArea.h"

namespace engine {

ScriptArea voiceArea() {
    return {};
}

}  // namespace engine

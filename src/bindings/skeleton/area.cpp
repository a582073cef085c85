#include "bindings/ScriptArea.h"

namespace engine {

extern ScriptType cSpineAnimation;
extern ScriptType cSpineAnimationManager;
extern ScriptType cSpineBone;
extern ScriptType cSpineTrackEntry;

ScriptArea skeletonArea() {
    static constexpr ScriptType* types[] = {
        &cSpineAnimation,
        &cSpineAnimationManager,
        &cSpineBone,
        &cSpineTrackEntry,
    };
    return {.types = types};
}

}  // namespace engine

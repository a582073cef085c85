#include "base/Scheduler.h"
#include "bindings/nameResults.h"
#include "scene/Director.h"
#include "script/ScriptType.h"
#include "script/forgivingMethod.h"
#include "skeleton/SpineBone.h"

namespace engine {

using spine::SpineBone;

extern ScriptType cNode;

static void setCoverStatus(SpineBone& bone, bool cover, Opt<bool, true> immediate) {
    if (immediate) return bone.setCover(cover);
    Director::getInstance()->getScheduler()->performFunctionInMainThread(
        [bone = RefPtr(&bone), cover] { bone->setCover(cover); });
}

static constexpr ScriptMethod boneMethods[] = {
    method<"SpineBone", "GetBoneName", [](SpineBone& bone) { return bone.getBoneName(); }>("GetBoneName"),
    method<"SpineBone", "GetBoneIndex", [](SpineBone& bone) { return bone.getBoneIndex(); }>("GetBoneIndex"),
    method<"SpineBone", "GetCoverStatus", [](SpineBone& bone) { return bone.isCover(); }>("GetCoverStatus"),
    forgivingMethod<"SpineBone", "SetCoverStatus", setCoverStatus>("SetCoverStatus(cover)", "immediate"),
    method<"SpineBone", "GetAttachedSlotsTuple", [](SpineBone& bone) { return tupleOrNone(bone.getAttachedSlots()); }>(
        "GetAttachedSlotsTuple"),
    // A bone's node leaves the skeleton with its wrapper, whatever the script says.
    method<"SpineBone", "Entrust", [](SpineBone&, Opt<bool>) {}>("Entrust", "trusted"),
};

extern ScriptType cSpineBone;
ScriptType cSpineBone{
    .name = "CSpineBone",
    .wraps = &scriptTypeOf<SpineBone>,
    .methods = boneMethods,
    .ancestor = &cNode,
};

}  // namespace engine

#include "script/ScriptType.h"
#include "script/forgivingMethod.h"
#include "skeleton/SpineAnimationExtend.h"
#include "skeleton/SpineAnimationManager.h"

namespace engine {

using spine::SpineAnimation;
using Manager = spine::SpineAnimationManager;

static constexpr ScriptMethod managerMethods[] = {
    function<[] { return Manager::getInstance(); }>("GetInstance"),
    function<[] { Manager::destroyInstance(); }>("DestroyInstance"),
    forgivingMethod<"SpineAnimationManager", "GetSpineVersion",
                    [](Manager& manager, const char* file) { return manager.getSpineVersion(file); }>(
        "GetSpineVersion"),
    forgivingFunction<[](const char* skeleton, const char* atlas, Opt<float, 1.0f> scale) {
        return Owned<SpineAnimation>{Manager::getInstance()->createWithFile(skeleton, atlas, scale)};
    }>("CreateWithFile", "scale"),
    forgivingFunction<[](const char* skeleton, const char* atlas, Opt<float, 1.0f> scale) {
        return Owned<SpineAnimation>{Manager::getInstance()->createFromSpriteFrame(skeleton, atlas, scale)};
    }>("CreateFromSpriteFrame", "scale"),
};

extern ScriptType cSpineAnimationManager;
ScriptType cSpineAnimationManager{
    .name = "CSpineAnimationManager",
    .wraps = &scriptTypeOf<Manager>,
    .methods = managerMethods,
    .creator = creator<[](AnyArguments) { return Manager::getInstance(); }>(),
};

}  // namespace engine

#include "script/ScriptType.h"
#include "script/forgivingMethod.h"
#include "skeleton/SpineAnimationExtend.h"
#include "skeleton/SpineAnimationManager.h"

namespace engine {

using spine::SpineAnimation;
using spine::SpineAnimationManager;

static constexpr ScriptMethod spineManagerMethods[] = {
    function<[] { return SpineAnimationManager::getInstance(); }>("GetInstance"),
    function<[] { SpineAnimationManager::destroyInstance(); }>("DestroyInstance"),
    forgivingMethod<"SpineAnimationManager", "GetSpineVersion",
                    [](SpineAnimationManager& manager, const char* file) { return manager.getSpineVersion(file); }>(
        "GetSpineVersion(file)"),
    forgivingFunction<[](const char* skeleton, const char* atlas, Opt<float, 1.0f> scale) {
        return Owned<SpineAnimation>{SpineAnimationManager::getInstance()->createWithFile(skeleton, atlas, scale)};
    }>("CreateWithFile(skeleton, atlas)", "scale"),
    forgivingFunction<[](const char* skeleton, const char* atlas, Opt<float, 1.0f> scale) {
        return Owned<SpineAnimation>{
            SpineAnimationManager::getInstance()->createFromSpriteFrame(skeleton, atlas, scale)};
    }>("CreateFromSpriteFrame(skeleton, atlas)", "scale"),
};

extern ScriptType cSpineAnimationManager;
ScriptType cSpineAnimationManager{
    .name = "CSpineAnimationManager",
    .wraps = &scriptTypeOf<SpineAnimationManager>,
    .methods = spineManagerMethods,
    .creator = creator<[](AnyArguments) { return SpineAnimationManager::getInstance(); }>(),
};

}  // namespace engine

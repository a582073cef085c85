#include "animation/nodes/CAniSprite.h"

#include "script/ScriptType.h"
#include "script/forgivingMethod.h"
#include "sprites/SpriteFrameCache.h"

namespace engine {

using extension::CAniSprite;

extern ScriptType cNode;

static constexpr ScriptMethod aniSpriteMethods[] = {
    forgivingFunction<[](const char* frameName) {
        SpriteFrame* frame = SpriteFrameCache::getInstance()->getFrameOrLog(frameName);
        return Owned<CAniSprite>{CAniSprite::createWithSpriteFrame(frame)};
    }>("CreateWithRes(frameName)"),
};

extern ScriptType cAniSprite;
ScriptType cAniSprite{
    .name = "CCAniSprite",
    .wraps = &scriptTypeOf<CAniSprite>,
    .methods = aniSpriteMethods,
    .ancestor = &cNode,
    .creator = creator<[](AnyArguments) { return CAniSprite::create(); }>(),
};

}  // namespace engine

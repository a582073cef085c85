#include "bindings/ScriptArea.h"

namespace engine {

extern ScriptType cSprite;
extern ScriptType cSpriteBatchNode;
extern ScriptType cSpriteFrame;
extern ScriptType cSpriteFrameCache;
extern ScriptType cTextureGrid;
extern ScriptType cTextureGridCache;

ScriptArea spritesArea() {
    static constexpr ScriptType* types[] = {
        &cSprite, &cSpriteBatchNode, &cSpriteFrame, &cSpriteFrameCache, &cTextureGrid, &cTextureGridCache,
    };
    return {.types = types};
}

}  // namespace engine

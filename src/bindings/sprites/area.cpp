#include "bindings/ScriptArea.h"

namespace engine {

extern ScriptType cAdvanceSprite;
extern ScriptType cScale3Sprite;
extern ScriptType cScale9Sprite;
extern ScriptType cShaderSprite;
extern ScriptType cSprite;
extern ScriptType cSpriteBatchNode;
extern ScriptType cSpriteFrame;
extern ScriptType cSpriteFrameCache;
extern ScriptType cTColorManager;
extern ScriptType cTextureGrid;
extern ScriptType cTextureGridCache;

ScriptArea spritesArea() {
    static constexpr ScriptType* types[] = {
        &cAdvanceSprite, &cScale3Sprite,     &cScale9Sprite,  &cShaderSprite, &cSprite,           &cSpriteBatchNode,
        &cSpriteFrame,   &cSpriteFrameCache, &cTColorManager, &cTextureGrid,  &cTextureGridCache,
    };
    return {.types = types};
}

}  // namespace engine

#include "bindings/sprites/slicedMethods.h"
#include "sprites/sliced/Scale9Sprite.h"

namespace engine {

using extension::Scale9Sprite;
using Scale9Loading = sliced::Loading<Scale9Sprite, "CScale9Sprite">;
extern ScriptType cNode;

extern ScriptType cScale9Sprite;
ScriptType cScale9Sprite{
    .name = "CScale9Sprite",
    .wraps = &scriptTypeOf<Scale9Sprite>,
    .methods = sliced::methods<"Scale9Sprite", Scale9Loading>,
    .ancestor = &cNode,
    .creator =
        creator<Scale9Loading::create>("(name)", "pixelFormat", "repeat", "useExistFrames", "empty", "plistAntiAlias"),
    .creationError = "CScale9Sprite",
};

}  // namespace engine

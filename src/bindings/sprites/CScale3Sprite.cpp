#include "bindings/sprites/slicedMethods.h"
#include "sprites/sliced/Scale3Sprite.h"

namespace engine {

using extension::Scale3Sprite;
using Scale3Loading = sliced::Loading<Scale3Sprite, "CScale3Sprite", bool>;
extern ScriptType cNode;

extern ScriptType cScale3Sprite;
ScriptType cScale3Sprite{
    .name = "CScale3Sprite",
    .wraps = &scriptTypeOf<Scale3Sprite>,
    .methods = sliced::methods<"Scale3Sprite", Scale3Loading>,
    .ancestor = &cNode,
    .creator = creator<Scale3Loading::create>("(name, horizontal)", "pixelFormat", "repeat", "useExistFrames", "empty",
                                              "plistAntiAlias"),
    .creationError = "CScale3Sprite",
};

}  // namespace engine

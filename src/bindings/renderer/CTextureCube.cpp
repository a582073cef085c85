#include "renderer/textures/PixelFormatOverride.h"
#include "renderer/textures/TextureCube.h"
#include "script/ScriptType.h"

namespace engine {

static TextureCube* createCube(const char* positiveX, const char* negativeX, const char* positiveY,
                               const char* negativeY, const char* positiveZ, const char* negativeZ,
                               Opt<int, -1> format) {
    const PixelFormatOverride override(format);
    return TextureCube::create(positiveX, negativeX, positiveY, negativeY, positiveZ, negativeZ);
}

extern ScriptType cTextureCube;
ScriptType cTextureCube{
    .name = "CTextureCube",
    .wraps = &scriptTypeOf<TextureCube>,
    .creator = creator<createCube>("(positiveX, negativeX, positiveY, negativeY, positiveZ, negativeZ)", "pixelFormat"),
};

}  // namespace engine

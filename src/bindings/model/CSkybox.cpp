#include "bindings/model/modelArguments.h"
#include "model/props/Skybox.h"
#include "renderer/textures/PixelFormatOverride.h"

namespace engine {

static Skybox* createSkybox(const OptString& left, const OptString& right, const OptString& top,
                            const OptString& bottom, const OptString& front, const OptString& back,
                            Opt<int, -1> format) {
    if (left.empty()) return Skybox::create();
    const PixelFormatOverride override(format);
    return Skybox::create(left, right, top, bottom, front, back);
}

static bool initWithCube(Skybox& sky, TextureCube* cube, Opt<bool> depthTest) {
    if (!cube) return false;
    sky.setTexture(cube);
    sky.setDepthTest(depthTest);
    return true;
}

static constexpr ScriptMethod skyboxMethods[] = {
    method<"Skybox", "InitWithTextureCube", initWithCube>("InitWithTextureCube(texture)", "depthTest"),
};

extern ScriptType cSkybox;
ScriptType cSkybox{
    .name = "CSkybox",
    .wraps = &scriptTypeOf<Skybox>,
    .methods = skyboxMethods,
    .ancestor = &cNode,
    .creator = creator<createSkybox>("leftTexPath", "rightTexPath", "topTexPath", "bottomTexPath", "frontTexPath",
                                     "backTexPath", "pixelFormat"),
    .creationError = "Skybox",
};

}  // namespace engine

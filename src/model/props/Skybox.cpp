#include "model/props/Skybox.h"

#include "base/autoreleased.h"
#include "model/props/SkyboxBrush.h"
#include "renderer/Renderer.h"
#include "scene/Camera.h"
#include "scene/NodeGroup.h"

namespace engine {

Skybox* Skybox::create() {
    return autoreleased(new Skybox);
}

Skybox* Skybox::create(const std::string& positiveX, const std::string& negativeX, const std::string& positiveY,
                       const std::string& negativeY, const std::string& positiveZ, const std::string& negativeZ) {
    TextureCube* cube = TextureCube::create(positiveX, negativeX, positiveY, negativeY, positiveZ, negativeZ);
    if (!cube) return nullptr;
    Skybox* sky = create();
    sky->setTexture(cube);
    return sky;
}

void Skybox::draw(Renderer* renderer, const Mat4&, uint32_t) {
    const Camera* camera = Camera::getVisitingCamera();
    if (!_cube || !camera || renderer->renderingGlobalEffects) return;
    const Color4F color(Color4B(_displayedColor.r, _displayedColor.g, _displayedColor.b, _displayedOpacity));
    NodeGroup::addStep(*renderer, *this, _command, NodeGroup::firstOrder + 1,
                       [this, cube = _cube, view = SkyboxBrush::getView(*camera), color] {
                           SkyboxBrush::drawSky(*cube, view, color, _depthTest);
                       });
}

}  // namespace engine

#include "bindings/ScriptArea.h"
#include "particle3d/PSParticleSystem3D.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cParticleSystem3D;

static unsigned countEnabledParticles(const Node& node) {
    const auto* system = dynamic_cast<const PSParticleSystem3D*>(&node);
    unsigned count = system && system->isEnabled() ? system->getAliveParticleCount() : 0;
    for (const Node* child : node.getChildren()) count += countEnabledParticles(*child);
    return count;
}

static PyObject* countParticlesInScene() {
    const Scene* scene = Director::getInstance()->getRunningScene();
    if (!scene) Py_RETURN_NONE;
    return toScript(countEnabledParticles(*scene));
}

static constexpr ScriptType* types[] = {&cParticleSystem3D};
static constexpr ScriptMethod extendFunctions[] = {function<countParticlesInScene>("GetEnabledParticle3DTotalNum")};

ScriptArea particle3dArea() {
    return {.types = types, .extendFunctions = extendFunctions};
}

}  // namespace engine

#include "bindings/ScriptArea.h"
#include "particle3d/ParticleSystem3D.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cParticleSystem3D;

static unsigned countEnabledParticles(const Node& node) {
    const auto* system = dynamic_cast<const ParticleSystem3D*>(&node);
    unsigned count = system && system->isEnabled() ? system->getAliveParticleCount() : 0;
    for (const Node* child : node.getChildren()) count += countEnabledParticles(*child);
    return count;
}

static PyObject* countParticlesInScene() {
    const Scene* scene = Director::getInstance()->getRunningScene();
    if (!scene) Py_RETURN_NONE;
    return toScript(countEnabledParticles(*scene));
}

static constexpr ScriptType* particle3dTypes[] = {&cParticleSystem3D};
static constexpr ScriptMethod particle3dFunctions[] = {function<countParticlesInScene>("GetEnabledParticle3DTotalNum")};

ScriptArea particle3dArea() {
    return {.types = particle3dTypes, .extendFunctions = particle3dFunctions};
}

}  // namespace engine

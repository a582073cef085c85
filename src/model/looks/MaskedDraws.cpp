#include "model/looks/MaskedDraws.h"

#include <map>

#include "math/Mat4.h"
#include "model/lights/GlobalEffectManager.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"

namespace engine {

/// By the renderer's queue, since each capture has one of its own. A command leaves when it ends.
static std::map<int, MaskedDraws*>& planarShadows() {
    static auto* const commands = new std::map<int, MaskedDraws*>;
    return *commands;
}

static std::optional<int> sharedQueue;

MaskedDraws::SharedShadowsSection::SharedShadowsSection(const Renderer& renderer) : _before(sharedQueue) {
    if (!sharedQueue) sharedQueue = renderer.getCurrentGroup();
}

MaskedDraws::SharedShadowsSection::~SharedShadowsSection() {
    sharedQueue = _before;
}

MaskedDraws& MaskedDraws::queue(Renderer& renderer, float order, uint32_t flags, uint32_t depth, bool outsideOfShapes) {
    auto* command = new MaskedDraws;
    renderer.addTransientCommand(std::unique_ptr<RenderCommand>(command), nullptr);
    command->init(order, Mat4::IDENTITY, flags | FLAG_3D);
    command->depth = depth;
    command->_stencil.setInverted(outsideOfShapes);
    renderer.addCommand(command);
    return *command;
}

MaskedDraws& MaskedDraws::ofPlanarShadows(Renderer& renderer) {
    // Nearer than anything can be: a transparent ground is drawn before.
    constexpr uint32_t nearest = 0x3000000;
    renderer.pushGroup(sharedQueue.value_or(renderer.getCurrentGroup()));
    MaskedDraws*& command = planarShadows()[renderer.getCurrentGroup()];
    if (!command) command = &queue(renderer, 0, 0, nearest, !GlobalEffectManager::getInstance()->hasShadowReceivers());
    renderer.popGroup();
    return *command;
}

MaskedDraws::~MaskedDraws() {
    std::erase_if(planarShadows(), [this](const auto& entry) { return entry.second == this; });
}

void MaskedDraws::execute() {
    if (draws.empty()) return;
    _stencil.onBeforeVisit();
    for (RenderCommand* shape : shapes) shape->execute();
    _stencil.onAfterDrawStencil();
    // A pixel that is drawn leaves the mask.
    glStencilOp(GL_KEEP, GL_KEEP, GL_ZERO);
    for (RenderCommand* draw : draws) draw->execute();
    _stencil.onAfterVisit();
}

}  // namespace engine

#include "effect/drawing/EffectCommand.h"

#include "postprocess/PostProcessManager.h"
#include "renderer/Renderer.h"
#include "scene/Node.h"

namespace engine {

/// A draw for a render texture. It has a camera of its own, and scripts may run before it: they may take the effect
/// down.
class EffectCommand::Capture : public RenderCommand {
public:
    Capture(EffectCommand& command, const EffectDraw& draw)
        : RenderCommand(Type::EFFECT_COMMAND),
          _command(command.weak_from_this()),
          _view(draw.view),
          _viewProjection(draw.viewProjection) {}

    void execute() override {
        if (const auto command = _command.lock()) command->draw(_view, _viewProjection);
    }

private:
    std::weak_ptr<EffectCommand> _command;
    Mat4 _view;
    Mat4 _viewProjection;
};

RenderCommand& EffectCommand::commandFor(const EffectDraw& draw) {
    if (!draw.renderer.isTransientMode()) {
        _view = draw.view;
        _viewProjection = draw.viewProjection;
        return *this;
    }
    auto capture = std::make_unique<Capture>(*this, draw);
    RenderCommand& command = *capture;
    draw.renderer.addTransientCommand(std::move(capture), &draw.node);
    return command;
}

void EffectCommand::queue(const EffectDraw& draw, float order) {
    // What writes no depth casts no shadow.
    if (draw.renderer.renderingGlobalEffects) return;
    RenderCommand& command = commandFor(draw);
    command.init(order, draw.model, draw.flags | FLAG_3D);
    draw.renderer.addCommand(&command);
    Bloom* bloom =
        draw.renderFlags & EFFECT_BLOOM ? PostProcessManager::getInstance()->getBloom(draw.renderer) : nullptr;
    if (bloom) bloom->addCommand(&command);
}

}  // namespace engine

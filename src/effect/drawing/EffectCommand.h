#pragma once

#include <cstdint>
#include <memory>

#include "math/Mat4.h"
#include "renderer/commands/RenderCommand.h"

namespace engine {

class Node;
class Renderer;

/// Which screen effects an effect takes part in.
enum EffectRenderFlags : uint16_t { EFFECT_BLOOM = 1 };

/// One draw of an effect's node.
struct EffectDraw {
    Renderer& renderer;
    Node& node;
    const Mat4& model;
    const Mat4& view;
    const Mat4& viewProjection;
    uint16_t renderFlags;
    /// Those of the visit.
    uint32_t flags;
};

/// Draws the units of one emitter, which outlives it.
class EffectCommand : public RenderCommand, public std::enable_shared_from_this<EffectCommand> {
public:
    EffectCommand() : RenderCommand(Type::EFFECT_COMMAND) {}

    /// `order` is its place among the commands of its effect.
    virtual void queue(const EffectDraw& draw, float order);
    void execute() override { draw(_view, _viewProjection); }

protected:
    virtual void draw(const Mat4& /*view*/, const Mat4& /*viewProjection*/) {}

private:
    class Capture;
    RenderCommand& commandFor(const EffectDraw& draw);

    Mat4 _view;
    Mat4 _viewProjection;
};

}  // namespace engine

#pragma once

#include <optional>
#include <vector>

#include "renderer/StencilStateManager.h"
#include "renderer/commands/RenderCommand.h"

namespace engine {

class Renderer;

/// Draws commands so that together they touch each pixel once, and only where other commands have their shapes, or
/// haven't. Outlines and planar shadows are drawn so.
class MaskedDraws : public RenderCommand {
public:
    /// While one lives, planar shadows join those of the queue in which it began. For a group of commands that is only
    /// there to keep their order: its shadows fall on the receivers outside.
    class SharedShadowsSection {
    public:
        explicit SharedShadowsSection(const Renderer& renderer);
        ~SharedShadowsSection();

    private:
        const std::optional<int> _before;
    };

    /// Queues one among the transparent things; the renderer owns it.
    static MaskedDraws& queue(Renderer& renderer, float order, uint32_t flags, uint32_t depth, bool outsideOfShapes);
    /// The one for all planar shadows that are being queued now. Its shapes are the receivers.
    static MaskedDraws& ofPlanarShadows(Renderer& renderer);
    ~MaskedDraws() override;

    void execute() override;

    std::vector<RenderCommand*> shapes;
    std::vector<RenderCommand*> draws;

private:
    MaskedDraws() : RenderCommand(Type::CUSTOM_COMMAND) {}

    StencilStateManager _stencil;
};

}  // namespace engine

#pragma once

#include <memory>

#include "renderer/Renderer.h"
#include "renderer/commands/TrianglesCommand.h"
#include "scene/Node.h"

namespace engine {

/// The command a node draws itself with: its own, or a fresh one for this draw while a render texture captures.
template <typename Command>
Command& frameCommand(Renderer& renderer, Command& own, Node& node, uint32_t flags) {
    Command* command = &own;
    if (renderer.isTransientMode()) {
        auto fresh = std::make_unique<Command>();
        command = fresh.get();
        if constexpr (std::is_base_of_v<TrianglesCommand, Command>) {
            command->setWorldSpace(own.isWorldSpace());
            command->keepOwnCopies();
        }
        renderer.addTransientCommand(std::move(fresh), &node);
    }
    if (flags & (RenderCommand::FLAG_3D | RenderCommand::FLAG_NO_DEPTH_TEST)) command->depth = node.getCameraDepthKey();
    return *command;
}

}  // namespace engine

#pragma once

#include <functional>

#include "renderer/commands/RenderCommand.h"

namespace engine {

/// Calls a function when its turn to draw comes.
class CustomCommand : public RenderCommand {
public:
    CustomCommand() : RenderCommand(Type::CUSTOM_COMMAND) {}
    using RenderCommand::init;
    void init(float order) { globalOrder = order; }

    void execute() override {
        if (func) func();
    }

    std::function<void()> func;
};

}  // namespace engine

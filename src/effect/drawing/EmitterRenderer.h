#pragma once

#include <memory>
#include <span>
#include <vector>

#include "effect/drawing/EffectCommand.h"

namespace engine {

class CEmitter;

/// The commands of an effect: one for each emitter that draws, in the order of the file.
class EmitterRenderer {
public:
    /// The emitters must stay until clear().
    void addEmitters(std::span<const std::unique_ptr<CEmitter>> emitters);
    void clear() { _commands.clear(); }
    void draw(const EffectDraw& draw) const;
    size_t getCommandCount() const { return _commands.size(); }

private:
    std::vector<std::shared_ptr<EffectCommand>> _commands;  // Captures have weak links to them.
};

}  // namespace engine

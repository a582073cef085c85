#pragma once

#include <cstdint>
#include <span>

// Aids for a debugging session. Both write a line to the standard output.
namespace engine {

class RenderCommand;

/// Its global order.
void printID(const RenderCommand& command);
/// The bytes as one binary number: the last one first, each from its highest bit.
void printBits(std::span<const uint8_t> bytes);

}  // namespace engine

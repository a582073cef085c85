#include "renderer/commands/commandPrints.h"

#include <bitset>
#include <cstdio>
#include <ranges>

#include "renderer/commands/RenderCommand.h"

namespace engine {

void printID(const RenderCommand& command) {
    std::printf("Command Depth: %f\n", command.globalOrder);
}

void printBits(std::span<const uint8_t> bytes) {
    for (const uint8_t byte : std::views::reverse(bytes)) std::fputs(std::bitset<8>(byte).to_string().c_str(), stdout);
    std::putchar('\n');
}

}  // namespace engine

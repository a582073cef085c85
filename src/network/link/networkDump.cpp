#include "network/link/networkDump.h"

#include <charconv>

#include "network/link/CServerCommand.h"

namespace engine {

namespace {

// Each thread of the scripts may be inside a link of its own, so each has its own chain. A crash is told of by the
// thread that has it.
constinit thread_local const HandledTraffic* handled = nullptr;

struct BoundedText {
    std::span<char> room;
    size_t size = 0;

    void add(std::string_view text) { size += text.copy(room.data() + size, room.size() - size); }
    void addNumber(int number) {
        char digits[12];
        add({digits, std::to_chars(digits, digits + sizeof(digits), number).ptr});
    }
    /// Leaves room for the end of the line.
    void addHexLine(std::string_view bytes) {
        for (size_t i = 0; i < bytes.size() && size + 2 < room.size(); ++i) {
            room[size++] = "0123456789ABCDEF"[static_cast<uint8_t>(bytes[i]) >> 4];
            room[size++] = "0123456789ABCDEF"[bytes[i] & 15];
        }
        add("\n");
    }
};

}  // namespace

HandledTraffic::HandledTraffic(const CServerCommand& command, const std::string_view& rawBody)
    : command(command), rawBody(rawBody), _outer(handled) {
    handled = this;
}

HandledTraffic::~HandledTraffic() {
    handled = _outer;
}

size_t GetNetworkDump(std::span<char> buffer) {
    if (buffer.empty()) return 0;
    BoundedText text{buffer.first(buffer.size() - 1)};
    if (!handled) {
        text.add("GetNetworkDump");
    } else if (handled->command) {
        text.add("App Crashed in Server Cmd:");
        text.addNumber(handled->command.id());
        text.add(" body:");
        text.addHexLine(handled->command.body());
    } else {
        text.add("App Crashed in Expand Netdata:");
        text.addHexLine(handled->rawBody.substr(0, 65536));
    }
    buffer[text.size] = '\0';
    return text.size;
}

}  // namespace engine

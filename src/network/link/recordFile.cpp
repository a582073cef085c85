#include "network/link/recordFile.h"

#include <fstream>

#include "base/ByteReader.h"
#include "base/log.h"

namespace engine {

static constexpr char magic = 5, shortLengths = 2, longLengths = 3;

static std::string negated(std::string_view bytes) {
    std::string result(bytes);
    for (char& byte : result) byte = static_cast<char>(-byte);
    return result;
}

static std::string bytesOf(uint32_t number) {
    return {reinterpret_cast<const char*>(&number), sizeof(number)};
}

bool createRecordFile(const std::string& path, uint32_t version) {
    std::ofstream file(path, std::ios::binary);
    return bool(file << magic << longLengths << bytesOf(version) << std::flush);
}

void appendToRecordFile(const std::string& path, const CServerCommand& command) {
    std::ofstream(path, std::ios::binary | std::ios::app)
        << static_cast<char>(command.id()) + bytesOf(command.body().size()) + negated(command.body());
}

std::optional<Recording> readRecording(std::string_view bytes) {
    ByteReader reader(bytes);
    const char foundMagic = reader.read<char>(), format = reader.read<char>();
    if (!reader.ok()) return {};
    Recording recording{reader.read<uint32_t>(), {}};
    if (!reader.ok() || foundMagic != magic || (format != shortLengths && format != longLengths)) {
        logError("Failed!Replay file is not a valid file!");
        return {};
    }
    while (reader.left() > 0) {
        const uint8_t id = reader.read<uint8_t>();
        const size_t length = format == shortLengths ? reader.read<uint16_t>() : reader.read<uint32_t>();
        recording.commands.emplace_back().assign(id, negated(reader.text(length)));
    }
    if (!reader.ok()) return {};
    return recording;
}

}  // namespace engine

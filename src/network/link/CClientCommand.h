#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

/// A packet on its way to a server: in the small form of the game link, or the large one of the IM link. Before the
/// first reset there is no packet: nothing is appended and nothing built.
class CClientCommand {
public:
    void ResetSmall(uint8_t id) { reset(id, smallHeader); }
    void ResetLarge(uint16_t id) { reset(id, largeHeader); }

    /// Exactly `count` bytes: zeros follow when there are fewer.
    void Append(std::string_view bytes, size_t count);
    void appendLittleEndian(uint32_t value, size_t count);
    /// Nothing for a width other than 1, 2, 4 or 8.
    void appendBigEndian(uint64_t value, size_t width);
    /// Behind a big-endian count of 16 bits.
    void appendCounted(std::string_view bytes, size_t count);

    /// The bytes for the wire, cut to what the form can carry; the same ones again until the next reset.
    std::string_view BuildSmall();
    std::string_view BuildLarge();

    std::string_view payload() const { return std::string_view(_buffer).substr(_headerSize); }
    /// The payload behind the id, as the body of a received frame has it.
    std::string asFrameBody() const;

private:
    static constexpr size_t smallHeader = 2, largeHeader = 4;

    void reset(uint16_t id, size_t headerSize);
    void cutPayload(size_t longest, int limitInLog);
    bool needsBuilding() const { return _headerSize > 0 && _builtSize == 0; }
    std::string_view built() const { return std::string_view(_buffer).substr(0, _builtSize); }

    std::string _buffer;
    size_t _headerSize = 0;
    size_t _builtSize = 0;
    uint16_t _id = 0;
};

}  // namespace engine

#pragma once

#include <optional>
#include <string>

#include "network/link/ByteRing.h"
#include "network/link/CLZWDecompress.h"
#include "network/link/CServerCommand.h"
#include "network/link/Keystream.h"

namespace engine {

/// Cuts the game server's bytes into commands. It deciphers no byte before it needs it, since a command may switch the
/// cipher on for those that came behind it.
class GameFrameReader {
public:
    enum class Outcome { COMMAND, INCOMPLETE, BAD_LENGTH, BROKEN_CHAIN, EXPANDS_TOO_FAR };

    Outcome read(ByteRing& received, CServerCommand& command);
    void forgetHalfReadFrame();

    /// From here on bytes are deciphered and bodies expanded.
    void secure(uint32_t seed) { _keystream.emplace(seed, Keystream::Direction::RECEIVE); }
    /// How many bytes of length follow a length byte of 255: 1 to 4.
    void setExtendedLengthBytes(int count);
    /// The last body as it came over the wire.
    const std::string_view& rawBody() const { return _rawBody; }

private:
    enum class Expecting { LENGTH, EXTENDED_LENGTH, BODY };

    bool readLength(ByteRing& received);
    bool readNumber(ByteRing& received, size_t bytes);
    bool readBody(ByteRing& received);
    Outcome expand(std::string_view& body);

    Expecting _expecting = Expecting::LENGTH;
    uint32_t _length = 0;
    size_t _extendedLengthBytes = 2;
    std::string _longBody;  // Collects a body that the ring can't hold.
    std::string_view _rawBody;

    std::optional<Keystream> _keystream;
    std::string _deciphered;
    CLZWDecompress _expander;
};

}  // namespace engine

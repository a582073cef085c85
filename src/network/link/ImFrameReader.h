#pragma once

#include <optional>
#include <string>

#include "network/ByteCipher.h"
#include "network/link/ByteRing.h"
#include "network/link/CServerCommand.h"

namespace engine {

/// Cuts the IM server's bytes into commands.
class ImFrameReader {
public:
    enum class Outcome { COMMAND, INCOMPLETE, BAD_LENGTH };

    Outcome read(ByteRing& received, CServerCommand& command);
    void forgetHalfReadFrame() { _total.reset(); }
    void setCipher(const std::optional<ByteCipher>& cipher) { _cipher = cipher; }

private:
    std::string_view take(ByteRing& received, size_t count);

    std::optional<size_t> _total;  // Of the frame whose body is awaited.
    std::optional<ByteCipher> _cipher;
    std::string _deciphered;
};

}  // namespace engine

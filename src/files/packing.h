#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

#include "base/Data.h"

namespace engine {

/// How the content of enciphered files and archive elements is packed. Any other number stands for the position code,
/// which only hides the content: every byte is XORed with its place.
namespace PackingMode {
constexpr uint8_t POSITION_CODE = 1;
constexpr uint8_t UCL = 2;
constexpr uint8_t LZMA = 4;
constexpr uint8_t UCL_TOO = 8;
}  // namespace PackingMode

/// The destination's length is its room before the call and the content's length after it; nothing is written past it.
bool CCf_Decode(const void* source, size_t sourceLength, void* destination, size_t* destinationLength, uint8_t mode);
bool CCf_Encode(const void* source, size_t sourceLength, void* destination, size_t* destinationLength, int level,
                uint8_t mode);
/// Decodes the packed bytes that lie at an offset in `file`. The result's buffer is null when that fails. A size that
/// the packed bytes can't decode to isn't even allocated; less than `decodedSize` is a success.
Data decodeContent(Data file, size_t offset, size_t packedSize, size_t decodedSize, uint8_t mode);
/// Empty when that fails.
Data encodeContent(std::string_view content, uint8_t mode);

/// Archives don't record how their elements are packed: whoever reads one sets the mode it was written with.
/// Takes the scripts' numbers: 1 UCL, 2 LZMA, 3 UCL too, any other the position code.
void CCf_SetDecompressMode(int scriptMode);
uint8_t CCf_GetDecompressMode();

/// Whether the UCL library works on this machine.
bool CCf_InitCompressor();

}  // namespace engine

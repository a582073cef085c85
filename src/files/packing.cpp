#include "files/packing.h"

#include <ucl/ucl.h>

#include <algorithm>
#include <atomic>
#include <climits>
#include <cstdlib>
#include <cstring>

extern "C" {
#include <lzma/LzmaDec.h>
#include <lzma/LzmaEnc.h>
}

namespace engine {

static std::atomic<uint8_t> decompressMode = 0;

// UCL

static bool isUcl(uint8_t mode) {
    return mode == PackingMode::UCL || mode == PackingMode::UCL_TOO;
}

static bool decodeUcl(const void* source, size_t sourceLength, void* destination, size_t* destinationLength) {
    if (sourceLength > UINT_MAX) return false;
    auto length = static_cast<ucl_uint>(std::min<size_t>(*destinationLength, UINT_MAX));
    const int result =
        ucl_nrv2b_decompress_safe_8(static_cast<const ucl_byte*>(source), static_cast<ucl_uint>(sourceLength),
                                    static_cast<ucl_byte*>(destination), &length, nullptr);
    *destinationLength = length;
    return result == UCL_E_OK;
}

static bool encodeUcl(const void* source, size_t sourceLength, void* destination, size_t* destinationLength,
                      int level) {
    // The packer writes without looking at the room it has, and data that can't be packed grows by up to an eighth.
    const size_t worstLength = sourceLength + sourceLength / 8 + 256;
    if (worstLength > UINT_MAX) return false;
    const Data packed = Data::allocate(static_cast<int64_t>(worstLength));
    auto length = static_cast<ucl_uint>(worstLength);
    if (!packed.getBytes()) return false;
    const int result = ucl_nrv2b_99_compress(static_cast<const ucl_byte*>(source), static_cast<ucl_uint>(sourceLength),
                                             packed.getBytes(), &length, nullptr, level, nullptr, nullptr);
    if (result != UCL_E_OK || length > *destinationLength) return false;
    std::memcpy(destination, packed.getBytes(), length);
    *destinationLength = length;
    return true;
}

// LZMA

static void* allocateForLzma(void*, size_t size) {
    return std::malloc(size);
}
static void freeForLzma(void*, void* address) {
    std::free(address);
}
static ISzAlloc lzmaMemory = {allocateForLzma, freeForLzma};

static bool decodeLzma(const void* source, size_t sourceLength, void* destination, size_t* destinationLength) {
    // Files don't store these: lc 3, lp 0, pb 2 and a dictionary of 16 MiB.
    const Byte properties[LZMA_PROPS_SIZE] = {0x5D, 0, 0, 0, 1};
    SizeT readLength = sourceLength;
    ELzmaStatus status;
    return LzmaDecode(static_cast<Byte*>(destination), destinationLength, static_cast<const Byte*>(source), &readLength,
                      properties, LZMA_PROPS_SIZE, LZMA_FINISH_ANY, &status, &lzmaMemory) == SZ_OK;
}

static bool encodeLzma(const void* source, size_t sourceLength, void* destination, size_t* destinationLength) {
    CLzmaEncProps settings;
    LzmaEncProps_Init(&settings);
    settings.level = 5;
    settings.dictSize = 1 << 24;
    settings.lc = 3;
    settings.lp = 0;
    settings.pb = 2;
    settings.fb = 32;
    settings.numThreads = 1;
    Byte properties[LZMA_PROPS_SIZE];
    SizeT propertiesLength = LZMA_PROPS_SIZE;
    return LzmaEncode(static_cast<Byte*>(destination), destinationLength, static_cast<const Byte*>(source),
                      sourceLength, &settings, properties, &propertiesLength, 0, nullptr, &lzmaMemory,
                      &lzmaMemory) == SZ_OK;
}

// The position code

static bool codePositions(const void* source, size_t sourceLength, void* destination, size_t* destinationLength) {
    if (sourceLength > *destinationLength) return false;
    *destinationLength = sourceLength;
    const auto* from = static_cast<const uint8_t*>(source);
    auto* to = static_cast<uint8_t*>(destination);
    size_t i = 0;
    // Eight bytes at a time; the places in them never carry into each other, as they start anew every 256 bytes.
    for (; i + 8 <= sourceLength; i += 8) {
        uint64_t word;
        std::memcpy(&word, from + i, 8);
        word ^= 0x0706050403020100 + 0x0101010101010101 * (i & 0xFF);
        std::memcpy(to + i, &word, 8);
    }
    for (; i < sourceLength; ++i) to[i] = from[i] ^ static_cast<uint8_t>(i);
    return true;
}

bool CCf_Decode(const void* source, size_t sourceLength, void* destination, size_t* destinationLength, uint8_t mode) {
    if (isUcl(mode)) return decodeUcl(source, sourceLength, destination, destinationLength);
    if (mode == PackingMode::LZMA) return decodeLzma(source, sourceLength, destination, destinationLength);
    return codePositions(source, sourceLength, destination, destinationLength);
}

bool CCf_Encode(const void* source, size_t sourceLength, void* destination, size_t* destinationLength, int level,
                uint8_t mode) {
    if (isUcl(mode)) return encodeUcl(source, sourceLength, destination, destinationLength, level);
    if (mode == PackingMode::LZMA) return encodeLzma(source, sourceLength, destination, destinationLength);
    return codePositions(source, sourceLength, destination, destinationLength);
}

Data decodeContent(Data file, size_t offset, size_t packedSize, size_t decodedSize, uint8_t mode) {
    // The packers reach a ratio of 655 (UCL) and 7040 (LZMA) on zeros: a size beyond that is made up.
    const size_t largestRatio = mode == PackingMode::LZMA ? 8192 : isUcl(mode) ? 1024 : 1;
    if (decodedSize / largestRatio > packedSize) return {};

    // The position code needs no second buffer: it is read ahead of where it is written.
    Data content = largestRatio == 1 ? std::move(file) : Data::allocate(static_cast<int64_t>(decodedSize));
    const unsigned char* packed = (largestRatio == 1 ? content : file).getBytes() + offset;
    size_t length = decodedSize;
    if (!content.getBytes() || !CCf_Decode(packed, packedSize, content.getBytes(), &length, mode)) return {};
    content.getBytes()[length] = 0;
    content.fastSet(content.takeBuffer(), static_cast<int64_t>(length));
    return content;
}

Data encodeContent(std::string_view content, uint8_t mode) {
    const int level = 5;
    size_t length = content.size() + content.size() / 8 + 65536;
    const Data room = Data::allocate(static_cast<int64_t>(length));
    Data packed;
    if (room.getBytes() && CCf_Encode(content.data(), content.size(), room.getBytes(), &length, level, mode)) {
        packed.copy(room.getBytes(), static_cast<int64_t>(length));
    }
    return packed;
}

void CCf_SetDecompressMode(int scriptMode) {
    const uint8_t modes[] = {0, PackingMode::UCL, PackingMode::LZMA, PackingMode::UCL_TOO};
    decompressMode = scriptMode >= 0 && scriptMode <= 3 ? modes[scriptMode] : 0;
}

uint8_t CCf_GetDecompressMode() {
    return decompressMode;
}

bool CCf_InitCompressor() {
    return ucl_init() == UCL_E_OK;
}

}  // namespace engine

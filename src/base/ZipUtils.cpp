#include "base/ZipUtils.h"

#include <zlib.h>

#include <algorithm>
#include <array>
#include <climits>
#include <cstdlib>
#include <cstring>
#include <mutex>

#include "base/ByteReader.h"
#include "base/Data.h"
#include "base/log.h"

namespace engine::ZipUtils {

static void logFailure(int status) {
    switch (status) {
        case Z_VERSION_ERROR:
            return logDebug("Engine: ZipUtils: Incompatible zlib version!");
        case Z_MEM_ERROR:
            return logDebug("Engine: ZipUtils: Out of memory while decompressing map data!");
        case Z_DATA_ERROR:
            return logDebug("Engine: ZipUtils: Incorrect zlib compressed data!");
        default:
            return logDebug("Engine: ZipUtils: Unknown error while decompressing map data!");
    }
}

/// Makes room for more output; false when there is no memory for it.
static bool grow(unsigned char*& buffer, int64_t& capacity) {
    auto* larger = static_cast<unsigned char*>(std::realloc(buffer, capacity * 2));
    if (!larger) {
        logDebug("Engine: ZipUtils: realloc failed");
        return false;
    }
    buffer = larger;
    capacity *= 2;
    return true;
}

/// Inflates all of the input; gives zlib's status, Z_STREAM_END when the data was complete.
static int inflateAll(const unsigned char* bytes, int64_t length, unsigned char*& buffer, int64_t capacity,
                      int64_t& produced) {
    z_stream stream{};
    const int zlibOrGzip = 15 + 32;
    int status = inflateInit2(&stream, zlibOrGzip);
    if (status != Z_OK) return status;

    // zlib counts in 32 bits, so large buffers are passed in pieces.
    const int64_t largestPiece = UINT_MAX;
    stream.next_in = const_cast<unsigned char*>(bytes);
    while (status == Z_OK) {
        const int64_t left = bytes + length - stream.next_in;
        stream.avail_in = static_cast<unsigned>(std::min(left, largestPiece));
        if (produced == capacity && !grow(buffer, capacity)) {
            status = Z_MEM_ERROR;
            break;
        }
        const auto room = static_cast<unsigned>(std::min(capacity - produced, largestPiece));
        stream.next_out = buffer + produced;
        stream.avail_out = room;
        status = inflate(&stream, Z_NO_FLUSH);
        produced += room - stream.avail_out;
        // With room to write and nothing left to read, the data is cut off.
        const bool cutOff = stream.avail_out > 0 && stream.next_in == bytes + length;
        if (status == Z_NEED_DICT || status == Z_BUF_ERROR || (status == Z_OK && cutOff)) status = Z_DATA_ERROR;
    }
    inflateEnd(&stream);
    return status;
}

int64_t inflateMemoryWithHint(const unsigned char* bytes, int64_t length, unsigned char** out, int64_t expectedLength) {
    *out = nullptr;
    // Deflated data grows 1032 times at most. An expected length mostly comes from a file, which may claim anything.
    const int64_t longest = std::max<int64_t>(length, 1) * 1032;
    const int64_t capacity = std::clamp<int64_t>(expectedLength, 1, longest);
    unsigned char* buffer = Data::allocate(capacity).takeBuffer();
    int64_t produced = 0;
    const int status = buffer ? inflateAll(bytes, length, buffer, capacity, produced) : Z_MEM_ERROR;
    if (status != Z_STREAM_END) {
        logFailure(status);
        std::free(buffer);
        return 0;
    }
    *out = buffer;
    return produced;
}

int64_t inflateMemory(const unsigned char* bytes, int64_t length, unsigned char** out) {
    return inflateMemoryWithHint(bytes, length, out, 256 * 1024);
}

bool isGZipBuffer(const unsigned char* bytes, int64_t length) {
    return length >= 2 && bytes[0] == 0x1F && bytes[1] == 0x8B;
}

bool isCCZBuffer(const unsigned char* bytes, int64_t length) {
    return length >= 16 && std::memcmp(bytes, "CCZ", 3) == 0 && (bytes[3] == '!' || bytes[3] == 'p');
}

// The cipher of CCZ files: a stream of words, made from the key with the block cipher XXTEA, is laid over the data.

static struct {
    std::mutex mutex;
    std::array<uint32_t, 4> key{};
    std::array<uint32_t, 1024> stream{};
    bool valid = false;
} cipher;

static void makeCipherStream() {
    auto& words = cipher.stream;
    words.fill(0);
    const size_t count = words.size();
    const size_t rounds = 6 + 52 / count;
    uint32_t sum = 0, last = words[count - 1];
    for (size_t round = 0; round < rounds; ++round) {
        sum += 0x9E3779B9;
        for (size_t i = 0; i < count; ++i) {
            const uint32_t next = words[(i + 1) % count];
            const uint32_t key = cipher.key[(i ^ (sum >> 2)) & 3];
            last = words[i] += ((last >> 5 ^ next << 2) + (next >> 3 ^ last << 4)) ^ ((sum ^ next) + (key ^ last));
        }
    }
    cipher.valid = true;
}

static void decipherCCZ(unsigned char* bytes, size_t count) {
    const std::lock_guard lock(cipher.mutex);
    if (!cipher.valid) makeCipherStream();
    // To save time, only one word in 64 is enciphered after the first 512.
    size_t used = 0;
    for (size_t i = 0; i < count; i += i < 512 ? 1 : 64) {
        uint32_t word;
        std::memcpy(&word, bytes + i * 4, 4);
        word ^= cipher.stream[used++ % cipher.stream.size()];
        std::memcpy(bytes + i * 4, &word, 4);
    }
}

void setCCZKeyPart(int index, uint32_t value) {
    const std::lock_guard lock(cipher.mutex);
    if (index < 0 || index > 3 || cipher.key[index] == value) return;
    cipher.key[index] = value;
    cipher.valid = false;
}

void setCCZKey(uint32_t first, uint32_t second, uint32_t third, uint32_t fourth) {
    setCCZKeyPart(0, first);
    setCCZKeyPart(1, second);
    setCCZKeyPart(2, third);
    setCCZKeyPart(3, fourth);
}

int64_t inflateCCZBuffer(const unsigned char* bytes, int64_t length, unsigned char** out) {
    *out = nullptr;
    if (!isCCZBuffer(bytes, length)) return -1;
    const bool enciphered = bytes[3] == 'p';
    ByteReader header(bytes + 4, 4);
    const auto compression = header.readBigEndian<uint16_t>();
    const auto version = header.readBigEndian<uint16_t>();
    if (compression != 0 || version > (enciphered ? 0 : 2)) return -1;

    Data deciphered;
    if (enciphered) {
        deciphered.copy(bytes, length);
        if (deciphered.isNull()) return -1;
        bytes = deciphered.getBytes();
        decipherCCZ(deciphered.getBytes() + 12, (length - 12) / 4);
    }
    const auto expected = ByteReader(bytes + 12, 4).readBigEndian<uint32_t>();
    const int64_t produced = inflateMemoryWithHint(bytes + 16, length - 16, out, expected);
    if (*out && produced == expected) return produced;
    std::free(*out);
    *out = nullptr;
    return -1;
}

}  // namespace engine::ZipUtils

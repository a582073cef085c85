#pragma once

#include <cstdint>

/// Unpacks zlib, gzip and CCZ data. Every output buffer is the caller's to free; on failure it is null.
namespace engine::ZipUtils {

/// Inflates zlib or gzip data into a buffer that starts at the expected size and grows as needed.
/// Gives the length, 0 on failure.
int64_t inflateMemoryWithHint(const unsigned char* bytes, int64_t length, unsigned char** out, int64_t expectedLength);
int64_t inflateMemory(const unsigned char* bytes, int64_t length, unsigned char** out);

bool isGZipBuffer(const unsigned char* bytes, int64_t length);

/// CCZ: a texture file packed with zlib, and enciphered if its maker wanted so.
bool isCCZBuffer(const unsigned char* bytes, int64_t length);
/// Gives the length, -1 on failure.
int64_t inflateCCZBuffer(const unsigned char* bytes, int64_t length, unsigned char** out);

/// The key of enciphered CCZ files, set before the first of them is read.
void setCCZKeyPart(int index, uint32_t value);
void setCCZKey(uint32_t first, uint32_t second, uint32_t third, uint32_t fourth);

}  // namespace engine::ZipUtils

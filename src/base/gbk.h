#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

/// GBK, the encoding of the game's servers and of some files. Characters that GBK lacks travel in it as escapes: the
/// lead byte of their UTF-8 form is written as 0x7F (for 0xE2), 0x80 (for 0xE3) or 0xFF (for 0xF0), the rest as it is.
namespace engine {

/// The text itself when nothing of it can be converted.
std::string UTF8ToGBK(const std::string& text);
/// The text up to a cut escape, if there is one. What can't be converted becomes U+FFFD; the text itself comes back
/// when that is all of it.
std::string GBKToUTF8(const std::string& text);
/// For texts that scripts may give in either encoding: well-formed UTF-8 as it is, all else taken for GBK.
std::string eitherToUTF8(const std::string& text);
/// While on, UTF8ToGBK gives its text back unchanged.
void setGBKBypass(bool on);

// These write a terminating zero and return 0, or -1 on failure. The caller's buffer holds 2 bytes (to GBK) or 3 bytes
// (to UTF-8) for each byte of the source, and one more.
int UTF8_to_GBK_buffer(const char* source, size_t length, char* output, size_t* outputLength);
int GBK_to_UTF8(const char* source, size_t length, char* output, size_t* outputLength);

/// Whether GBK text holds a Chinese character. The flag changes nothing; scripts pass it.
bool hasChineseChar(const std::string& text, bool flag = false);

/// 0 when there is no such character.
char16_t unicodeOfGBK(uint8_t lead, uint8_t second);
uint16_t gbkOfUnicode(char16_t unit);

/// Bytes of the escape at the start of GBK text, 0 when there is none there; more than the text holds when it is cut.
size_t gbkEscapeLength(uint8_t lead);

}  // namespace engine

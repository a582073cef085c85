#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// Conversions between UTF-8, UTF-16 and UTF-32, and what text layout and text input ask about characters.
namespace engine {

enum class ConversionResult { Done, SourceExhausted, TargetExhausted, SourceIllegal };
/// Lenient lets lone surrogates pass and puts U+FFFD for values that can't be written.
enum class ConversionMode { Strict, Lenient };

// Source and target are advanced in place. On any result but Done both stand at the start of the offending sequence.
ConversionResult utf8ToUtf16(const char*& source, const char* sourceEnd, char16_t*& target, char16_t* targetEnd,
                             ConversionMode mode);
ConversionResult utf8ToUtf32(const char*& source, const char* sourceEnd, char32_t*& target, char32_t* targetEnd,
                             ConversionMode mode);
ConversionResult utf16ToUtf8(const char16_t*& source, const char16_t* sourceEnd, char*& target, char* targetEnd,
                             ConversionMode mode);
ConversionResult utf16ToUtf32(const char16_t*& source, const char16_t* sourceEnd, char32_t*& target,
                              char32_t* targetEnd, ConversionMode mode);
ConversionResult utf32ToUtf8(const char32_t*& source, const char32_t* sourceEnd, char*& target, char* targetEnd,
                             ConversionMode mode);
ConversionResult utf32ToUtf16(const char32_t*& source, const char32_t* sourceEnd, char16_t*& target,
                              char16_t* targetEnd, ConversionMode mode);

/// Whether the bytes are one well-formed character of that length.
bool isLegalUtf8Char(const char* bytes, size_t length);
/// The same with the length that the lead byte announces; false when it runs past the end.
bool isLegalUtf8Sequence(const char* bytes, const char* end);
/// 1 to 6, as the lead byte announces.
size_t utf8SequenceLength(char lead);
/// Characters in a text; 0 when any of it is ill-formed.
size_t utf8StringLength(std::string_view text);
/// The cursor stops at the first ill-formed sequence.
bool isLegalUtf8String(const char*& cursor, const char* end);

/// Writes the text in units of 1, 2 or 4 bytes; the caller's buffer holds a unit for each byte of the text.
bool utf8ToWide(int width, std::string_view text, char*& output);
/// Writes at most 4 bytes.
bool codePointToUtf8(char32_t codePoint, char*& output);
bool hasUtf16ByteOrderMark(std::string_view bytes);
/// Takes either byte order when the text begins with its mark.
bool utf16ToUtf8String(std::u16string_view text, std::string& output);

/// Any value up to 0x7FFFFFFF, as 1 to 6 bytes; returns their number, 0 for a negative value.
int encodeUTF8(int32_t codePoint, char* output);
/// One sequence of 1 to 6 bytes into a little-endian value of 4 bytes; returns the length, 0 when it is broken.
int decodeUTF8(const char* bytes, int length, char* output);

namespace StringUtils {

bool isUnicodeSpace(char16_t unit);
bool isCJKUnicode(char16_t unit);
void trimTrailingUnicodeSpaces(std::vector<char16_t>& text);
/// Where the last unit stands that is another than this one; -1 when there is none.
int indexOfLastOtherUnit(std::u16string_view text, char16_t unit);

/// On failure the output is left as it was.
bool UTF8ToUTF16(const std::string& utf8, std::u16string& output);
bool UTF16ToUTF8(const std::u16string& utf16, std::string& output);
std::vector<char16_t> utf16StringToVector(const std::u16string& text);
size_t utf8CharacterCount(const std::string& utf8);

}  // namespace StringUtils

}  // namespace engine

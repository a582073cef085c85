#include "base/ZipUtils.h"

#include <gtest/gtest.h>
#include <zlib.h>

#include <string>

#include "base/Data.h"
#include "base/base64.h"

using namespace engine;

namespace {

std::string deflated(const std::string& text, bool gzip) {
    std::string packed(text.size() + 1024, 0);
    z_stream stream{};
    deflateInit2(&stream, 9, Z_DEFLATED, gzip ? 31 : 15, 8, Z_DEFAULT_STRATEGY);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    stream.avail_in = text.size();
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = packed.size();
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::string fromHex(const std::string& digits) {
    std::string bytes;
    for (size_t i = 0; i < digits.size(); i += 2)
        bytes += static_cast<char>(std::stoi(digits.substr(i, 2), nullptr, 16));
    return bytes;
}

/// The unpacked text, or "failed".
template <typename Unpack>
std::string unpacked(Unpack unpack, const std::string& packed) {
    unsigned char* buffer = nullptr;
    const int64_t length = unpack(reinterpret_cast<const unsigned char*>(packed.data()), packed.size(), &buffer);
    Data data;
    data.fastSet(buffer, length);
    return buffer ? std::string(data.text()) : "failed";
}

}  // namespace

TEST(ZipUtils, InflatesWholeStreamsAndRefusesDamagedOnes) {
    const std::string text(1 << 20, '\0');
    for (const bool gzip : {false, true}) {
        const std::string packed = deflated(text, gzip);
        EXPECT_EQ(unpacked(ZipUtils::inflateMemory, packed), text);
        for (size_t length = 0; length < packed.size(); length += 97) {
            EXPECT_EQ(unpacked(ZipUtils::inflateMemory, packed.substr(0, length)), "failed") << length;
        }
    }
    EXPECT_EQ(unpacked(ZipUtils::inflateMemory, "no zlib data"), "failed");
}

TEST(ZipUtils, ReadsPlainCCZ) {
    const std::string stream = deflated("a texture", false);
    const std::string length("\0\0\0\x09", 4);
    EXPECT_EQ(unpacked(ZipUtils::inflateCCZBuffer, "CCZ!" + std::string("\0\0\0\x02\0\0\0\0", 8) + length + stream),
              "a texture");
    const struct {
        const char* fault;
        std::string packed;
    } cases[] = {
        {"version 3", "CCZ!" + std::string("\0\0\0\x03\0\0\0\0", 8) + length + stream},
        {"compression 1", "CCZ!" + std::string("\0\x01\0\0\0\0\0\0", 8) + length + stream},
        {"shorter than it says", "CCZ!" + std::string(8, 0) + std::string("\xFF\xFF\xFF\xFF", 4) + stream},
        {"no stream", "CCZ!" + std::string(12, 0)},
    };
    for (const auto& [fault, packed] : cases)
        EXPECT_EQ(unpacked(ZipUtils::inflateCCZBuffer, packed), "failed") << fault;
}

TEST(ZipUtils, EachCCZKeyStartsAfresh) {
    const std::string first = fromHex("43435a700000000000000000c84c928dbd88e05c32e38f3d5679bd3386e4697993");
    const std::string second = fromHex("43435a70000000000000000013a62bdaccbb43eca7b78f677d16ece49435054793");
    for (int round = 0; round < 2; ++round) {
        ZipUtils::setCCZKey(1, 2, 3, 4);
        EXPECT_EQ(unpacked(ZipUtils::inflateCCZBuffer, first), "a texture");
        EXPECT_EQ(unpacked(ZipUtils::inflateCCZBuffer, second), "failed");
        ZipUtils::setCCZKey(0xDEADBEEF, 5, 6, 7);
        EXPECT_EQ(unpacked(ZipUtils::inflateCCZBuffer, second), "a texture");
    }
}

TEST(Base64, DecodesWhatItEncodes) {
    const struct {
        std::string text, bytes;
    } cases[] = {{"TWFu", "Man"},  {"TWE=", "Ma"},          {"TQ==", "M"},
                 {"T=", "failed"}, {"TWFuTQ", "Man"},       {std::string("TW\0F\r\nu", 7), "Man"},
                 {"", ""},         {"+/+/", "\xFB\xFF\xBF"}};
    for (const auto& [text, bytes] : cases) EXPECT_EQ(unpacked(base64Decode, text), bytes) << text;

    const auto encode = [](const unsigned char* bytes, int64_t length, unsigned char** out) {
        return base64Encode(bytes, length, reinterpret_cast<char**>(out));
    };
    EXPECT_EQ(unpacked(encode, "Man"), "TWFu");
    EXPECT_EQ(unpacked(encode, "Ma"), "TWE=");
    EXPECT_EQ(unpacked(encode, "M"), "TQ==");
}

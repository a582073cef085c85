#include "files/blockCipher.h"

#include <gtest/gtest.h>

#include <string>

using namespace engine;

namespace {

std::string fromHex(const std::string& digits) {
    std::string bytes;
    for (size_t i = 0; i < digits.size(); i += 2)
        bytes += static_cast<char>(std::stoi(digits.substr(i, 2), nullptr, 16));
    return bytes;
}

struct Answer {
    int result;
    std::string text;
    bool operator==(const Answer&) const = default;
};

Answer crypt(uint32_t operation, uint32_t algorithm, uint32_t options, const std::string& key,
             const std::string& vector, const std::string& input, size_t capacity = 64) {
    std::string output(capacity, '?');
    size_t written = 0;
    const int result = blockCipherCrypt(operation, algorithm, options, key.data(), key.size(), vector.data(),
                                        input.data(), input.size(), output.data(), capacity, &written);
    return {result, result == CIPHER_SUCCESS ? output.substr(0, written) : std::to_string(written)};
}

}  // namespace

TEST(BlockCipher, SpeaksTheStandards) {
    struct Case {
        uint32_t algorithm, options;
        std::string key, vector, plain, cipher;
    };
    const std::string zeros(8, 0), vector = fromHex("1122334455667788");
    const Case cases[] = {
        {CIPHER_DES, CIPHER_ECB, fromHex("133457799BBCDFF1"), zeros, fromHex("0123456789ABCDEF"), "85E813540F0AB405"},
        {CIPHER_DES, 0, fromHex("133457799BBCDFF1"), vector, "ABCDEFGH", "1EA6FFA9F04E7705"},
        {CIPHER_DES, CIPHER_ECB | CIPHER_PADDING, "12345678", zeros, "abc", "C24B98FAD5C0580E"},
        {CIPHER_DES, CIPHER_ECB | CIPHER_PADDING, "12345678", zeros, "", "FEB959B7D4642FCB"},
        {CIPHER_TRIPLE_DES, CIPHER_PADDING, fromHex("0123456789ABCDEF23456789ABCDEF01456789ABCDEF0123"), vector,
         "abcdefgh12345", "7AE78AE4DEA822FE2FE3DFEFAFA105C1"},
    };
    for (const Case& c : cases) {
        const std::string cipher = fromHex(c.cipher);
        EXPECT_EQ(crypt(CIPHER_ENCRYPT, c.algorithm, c.options, c.key, c.vector, c.plain), (Answer{0, cipher}))
            << c.cipher;
        EXPECT_EQ(crypt(CIPHER_DECRYPT, c.algorithm, c.options, c.key, c.vector, cipher), (Answer{0, c.plain}))
            << c.cipher;
    }
}

TEST(BlockCipher, TakesAStreamInAnyPieces) {
    const std::string key = "12345678", text = "A text of some length, no multiple of eight";
    for (const uint32_t operation : {CIPHER_ENCRYPT, CIPHER_DECRYPT}) {
        const std::string input = operation == CIPHER_ENCRYPT ? text : crypt(0, CIPHER_DES, 1, key, key, text).text;
        for (const size_t piece : {1, 3, 8, 16, 17}) {
            BlockCipher cipher;
            ASSERT_EQ(cipher.init(operation, CIPHER_DES, CIPHER_PADDING, key.data(), 8, key.data()), 0);
            std::string output(64, 0);
            size_t total = 0, written = 0;
            for (size_t at = 0; at < input.size(); at += piece, total += written) {
                const std::string part = input.substr(at, piece);
                ASSERT_EQ(cipher.update(part.data(), part.size(), &output[total], 64 - total, &written), 0);
            }
            ASSERT_EQ(cipher.final(&output[total], 64 - total, &written), 0);
            EXPECT_EQ(output.substr(0, total + written), crypt(operation, CIPHER_DES, 1, key, key, input).text)
                << piece;
        }
    }
}

TEST(BlockCipher, RefusesWhatDoesntFit) {
    const std::string key = "12345678", vector(8, 0);
    const auto badPadding = [&](char last) {
        return crypt(CIPHER_ENCRYPT, CIPHER_DES, CIPHER_ECB, key, vector, std::string("1234567") + last).text;
    };
    const uint32_t options = CIPHER_ECB | CIPHER_PADDING;
    EXPECT_EQ(crypt(0, CIPHER_DES, options, key, vector, "12345678", 15), (Answer{CIPHER_OUTPUT_TOO_SMALL, "16"}));
    EXPECT_EQ(crypt(0, CIPHER_DES, options, "1234567", vector, "x").result, CIPHER_PARAMETER_ERROR);
    EXPECT_EQ(crypt(0, CIPHER_TRIPLE_DES, options, "1234567812345678", vector, "x").result, CIPHER_PARAMETER_ERROR);
    EXPECT_EQ(crypt(0, 3, options, key, vector, "x").result, CIPHER_PARAMETER_ERROR);
    EXPECT_EQ(crypt(0, CIPHER_DES, CIPHER_ECB, key, vector, "x").result, CIPHER_PARAMETER_ERROR);
    EXPECT_EQ(crypt(1, CIPHER_DES, options, key, vector, "123456789").result, CIPHER_PARAMETER_ERROR);
    EXPECT_EQ(crypt(1, CIPHER_DES, options, key, vector, badPadding(9)).result, CIPHER_BAD_PADDING);
    EXPECT_EQ(crypt(1, CIPHER_DES, options, key, vector, badPadding(2)).result, CIPHER_BAD_PADDING);
    EXPECT_EQ(crypt(1, CIPHER_DES, options, key, vector, badPadding(0)), (Answer{0, std::string("1234567") + '\0'}));
}

#include "script/textCipher.h"

#include <utility>
#include <vector>

#include "base/utils.h"
#include "files/blockCipher.h"

namespace engine {

int DesEncryptToHex(const std::string& data, std::string& result, const std::string& key, const std::string& vector) {
    std::vector<char> output((data.size() + 15) / 16 * 32);
    size_t size = 0;
    const int status = blockCipherCrypt(CIPHER_ENCRYPT, CIPHER_DES, CIPHER_PADDING | CIPHER_ECB, key.data(), key.size(),
                                        vector.empty() ? nullptr : vector.data(), data.data(), data.size(),
                                        output.data(), output.size(), &size);
    if (status != CIPHER_SUCCESS) return status;
    result = BytesToHex({output.data(), size});
    return status;
}

static int valueOfDigit(char digit) {
    if (digit >= '0' && digit <= '9') return digit - '0';
    const char letter = static_cast<char>(digit | 0x20);
    return letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : -1;
}

int DesDecryptFromHex(const std::string& key, const std::string& digits, std::string& result) {
    if (digits.empty() || digits.size() % 2 != 0) return CIPHER_PARAMETER_ERROR;
    std::string bytes;
    for (size_t i = 0; i < digits.size(); i += 2) {
        const int high = valueOfDigit(digits[i]), low = valueOfDigit(digits[i + 1]);
        if (high < 0 || low < 0) return CIPHER_PARAMETER_ERROR;
        bytes += static_cast<char>(high * 16 + low);
    }
    std::string output(bytes.size(), '\0');
    size_t size = 0;
    const int status = blockCipherCrypt(CIPHER_DECRYPT, CIPHER_DES, CIPHER_PADDING | CIPHER_ECB, key.data(), key.size(),
                                        nullptr, bytes.data(), bytes.size(), output.data(), output.size(), &size);
    if (status != CIPHER_SUCCESS) return status;
    output.resize(size);
    result = std::move(output);
    return status;
}

}  // namespace engine

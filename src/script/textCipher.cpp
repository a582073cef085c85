#include "script/textCipher.h"

#include <cstdint>
#include <vector>

#include "files/blockCipher.h"

namespace engine {

int DesEncryptToHex(const std::string& data, std::string& result, const std::string& key, const std::string& vector) {
    std::vector<uint8_t> output((data.size() + 15) / 16 * 32);
    size_t size = 0;
    const int status = blockCipherCrypt(CIPHER_ENCRYPT, CIPHER_DES, CIPHER_PADDING | CIPHER_ECB, key.data(), key.size(),
                                        vector.empty() ? nullptr : vector.data(), data.data(), data.size(),
                                        output.data(), output.size(), &size);
    if (status != CIPHER_SUCCESS) return status;
    result.clear();
    for (size_t i = 0; i < size; ++i) {
        result += "0123456789ABCDEF"[output[i] >> 4];
        result += "0123456789ABCDEF"[output[i] & 15];
    }
    return status;
}

}  // namespace engine

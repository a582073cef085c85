#include "script/textCipher.h"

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

}  // namespace engine

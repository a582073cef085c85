#include "script/textCipher.h"

namespace engine {

int DesEncryptToHex(const std::string&, std::string&, const std::string&, const std::string&) {
    return -4300;
}

}  // namespace engine

#include "network/http/TransferOptions.h"

#include "files/FileUtils.h"

namespace engine::network {

std::string gameCertificates() {
    return FileUtils::getInstance()->getStringFromFile("ini/certificates.pem");
}

}  // namespace engine::network

#pragma once

#include <string>

namespace engine {

/// The cipher of the script error file and of texts that scripts encipher: DES, as upper-case hex digits. 0 means
/// success; else `result` stays as it was. The key has 8 bytes.
int DesEncryptToHex(const std::string& data, std::string& result, const std::string& key, const std::string& vector);
/// The way back, from digits in either case. Anything else than whole bytes is refused.
int DesDecryptFromHex(const std::string& key, const std::string& digits, std::string& result);

}  // namespace engine

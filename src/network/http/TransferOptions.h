#pragma once

#include <string>
#include <vector>

namespace engine::network {

/// Where a request or a download goes, and whom it trusts.
struct TransferOptions {
    std::string url = {};
    /// Whole lines: name, colon, value.
    std::vector<std::string> headers = {};
    /// An address in numbers, with or without a port, for when the URL's host can't be looked up.
    std::string fallbackAddress = {};
    std::string proxy = {};
    int connectTimeOut = 30;  ///< Seconds.
    int stallTimeOut = 0;     ///< Seconds without a byte after which the transfer fails; 0 is no limit.
    bool verifyPeer = true;
    /// In place of the system's bundle of certificates.
    std::string caFile = {};
    /// Trusted besides those; the sender of a transfer puts gameCertificates() here.
    std::string moreCertificates = {};
};

/// The resource "ini/certificates.pem", if the game has it. Main thread.
std::string gameCertificates();

}  // namespace engine::network

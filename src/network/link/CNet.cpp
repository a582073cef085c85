#include "network/link/CNet.h"

#include "base/RefPtr.h"
#include "base/log.h"

namespace engine {

static constexpr int commandsPerCall = 3;

CNet::CNet() {
    if (const RefPtr<CNet> replaced = std::exchange(_open, nullptr)) {
        log("IM CNet: a new link replaces the old one, which is closed");
        replaced->scriptMethod("OnError").call("(s)", "新CNet实例覆盖旧实例");
        replaced->Close();
    }
    // That handler may have made a link itself; telling this one too might never end.
    if (const RefPtr<CNet> madeMeanwhile = _open) madeMeanwhile->Close();
    _open = this;
}

CNet::~CNet() {
    if (isOpen()) _open = nullptr;
}

void CNet::ConnectAsync(const std::string& host, int port, int timeOutSeconds, ScriptCallback callback) {
    if (isOpen()) ServerLink::ConnectAsync(host, port, timeOutSeconds, std::move(callback));
}

void CNet::Close() {
    if (isOpen()) _open = nullptr;
    ServerLink::Close();
}

void CNet::SetCryptKey(std::string_view digits) {
    if (digits.size() < 8) {
        logError("ERROR:IM SetCryptKey key is null or hex bits is not enough!");
        _sendCipher.reset();
    } else {
        _sendCipher.emplace(ByteCipher::parseKey(digits));
    }
    _reader.setCipher(_sendCipher);
}

void CNet::ProcessServerCmd() {
    const RefPtr<CNet> alive(this);
    if (!SocketStep()) return;
    for (int count = 0; count < commandsPerCall && ReadImFrame(); ++count) Dispatch();
}

void CNet::DrainBeforeError() {
    while (ReadImFrame()) Dispatch();
}

bool CNet::ReadImFrame() {
    const ImFrameReader::Outcome outcome = _reader.read(_socket.received(), _command);
    if (outcome == ImFrameReader::Outcome::BAD_LENGTH) {
        _reader.forgetHalfReadFrame();
        _socket.SetError("frame error");
    }
    return outcome == ImFrameReader::Outcome::COMMAND;
}

int CNet::SendFrame() {
    if (!isOpen()) return 0;
    const std::string_view packet = _packet.BuildLarge();
    if (!_sendCipher) return _socket.Write(packet);
    return sendEnciphered(packet, [this](std::string& bytes) { _sendCipher->encipher(bytes); });
}

}  // namespace engine

#pragma once

#include "network/link/ImFrameReader.h"
#include "network/link/ServerLink.h"

namespace engine {

/// The link to the IM server. Only the newest is open; one that was replaced or closed does nothing any more.
class CNet : public ServerLink {
public:
    /// Tells the script object of the open link that it is replaced, and closes that link.
    CNet();
    ~CNet() override;

    void ConnectAsync(const std::string& host, int port, int timeOutSeconds, ScriptCallback callback) override;
    void Close() override;
    /// A key of fewer than 8 characters switches the cipher off.
    void SetCryptKey(std::string_view digits);

    void ProcessServerCmd();
    /// The number of bytes queued; 0 when there is no room or no packet.
    int SendFrame();

private:
    void DrainBeforeError() override;
    void forgetHalfReadFrame() override { _reader.forgetHalfReadFrame(); }
    bool ReadImFrame();
    bool isOpen() const { return _open == this; }

    static inline CNet* _open = nullptr;  // Cleared by that link when it closes or goes.

    ImFrameReader _reader;
    std::optional<ByteCipher> _sendCipher;
};

}  // namespace engine

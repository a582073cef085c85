#pragma once

#include "base/Ref.h"
#include "network/link/CClientCommand.h"
#include "network/link/CServerCommand.h"
#include "network/link/CSocket.h"

namespace engine {

/// What the game link and the IM link share: a socket, the command being read, the packet being built, and the calls
/// to their script object. A handler may call anything of its link, so nothing is assumed across such a call. Links end
/// with the scripts that made them.
class ServerLink : public Ref {
public:
    /// The connection ends with the last reference, not with the frame.
    void release() override;

    /// Called with each command's id. It usually keeps the script object alive, until Destroy.
    void setCommandHandler(ScriptCallback handler) { _commandHandler = std::move(handler); }
    void Connect(const std::string& host, int port);
    virtual void ConnectAsync(const std::string& host, int port, int timeOutSeconds, ScriptCallback callback);
    /// Lets go of the scripts' handler and callback.
    void Destroy();
    /// That, and the connection ends at once.
    virtual void Close();

    /// Moves bytes, and tells the script of a failed or broken connection as long as that lasts. True while connected.
    bool SocketStep();

    CSocket& socket() { return _socket; }
    CServerCommand& command() { return _command; }
    CClientCommand& packet() { return _packet; }

protected:
    ServerLink();
    ~ServerLink() override;

    /// Hands the current command to the handler, which uses it up, and gives the handler's answer.
    uint8_t Dispatch();
    /// A method of the script object, if it has it.
    ScriptCallback scriptMethod(const char* name) const { return {getPythonObject(), name}; }
    /// Queues a copy of the packet that `encipher` has worked on; a packet without room must not move the cipher on.
    int sendEnciphered(std::string_view packet, auto encipher) {
        if (!_socket.hasRoomFor(packet.size())) return 0;
        _enciphered = packet;
        encipher(_enciphered);
        return _socket.Write(_enciphered);
    }

    /// Delivers what came before the connection broke.
    virtual void DrainBeforeError() = 0;
    virtual void forgetHalfReadFrame() = 0;

    CSocket _socket;
    CServerCommand _command;
    CClientCommand _packet;

private:
    ScriptCallback _commandHandler;
    std::string _enciphered;
};

}  // namespace engine

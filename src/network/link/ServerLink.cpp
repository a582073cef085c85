#include "network/link/ServerLink.h"

#include <set>
#include <vector>

#include "base/RefPtr.h"
#include "network/whenScriptsEnd.h"

namespace engine {

static std::set<ServerLink*>& allLinks() {
    static auto* const links = [] {
        // Else a link that its scripts forgot to destroy would keep the player logged in.
        whenScriptsEnd([] {
            for (const auto& link : std::vector<RefPtr<ServerLink>>(allLinks().begin(), allLinks().end()))
                link->Close();
        });
        return new std::set<ServerLink*>;
    }();
    return *links;
}

ServerLink::ServerLink() {
    allLinks().insert(this);
}

ServerLink::~ServerLink() {
    allLinks().erase(this);
}

void ServerLink::release() {
    if (dropReference()) delete this;
}

void ServerLink::Connect(const std::string& host, int port) {
    forgetHalfReadFrame();
    _socket.Connect(host, port);
}

void ServerLink::ConnectAsync(const std::string& host, int port, int timeOutSeconds, ScriptCallback callback) {
    forgetHalfReadFrame();
    _socket.ConnectAsync(host, port, timeOutSeconds, std::move(callback));
}

void ServerLink::Destroy() {
    _socket.DisableReports();
    _commandHandler = {};
}

void ServerLink::Close() {
    _socket.Close();
    _command.clear();
    Destroy();
}

bool ServerLink::SocketStep() {
    using State = CSocket::State;
    _socket.Update();
    // Each call may close the link or connect anew, and then nobody must hear of the old connection any more.
    _socket.reportConnection();
    if (_socket.state() == State::CONNECT_FAILED) scriptMethod("OnConnectFail").call("()");
    if (_socket.state() == State::ERROR) DrainBeforeError();
    if (_socket.state() == State::ERROR) scriptMethod("OnError").call("()");
    return _socket.IsConnected();
}

uint8_t ServerLink::Dispatch() {
    int answer = 0;
    _commandHandler.call(answer, "(i)", _command.id());
    _command.clear();
    return static_cast<uint8_t>(answer);
}

}  // namespace engine

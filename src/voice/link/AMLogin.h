#pragma once

#include <optional>
#include <string>
#include <vector>

#include "network/ByteCipher.h"
#include "network/TcpConnection.h"

namespace engine {

/// One log-in to an AM server, which hands out voice channels. It never waits and never runs by itself: each poll takes
/// it a step further.
class AMLogin {
public:
    enum State {
        AM_STATE_CONNECTING = 3,
        AM_STATE_WORKING = 4,
        AM_STATE_AUTHING = 5,
        AM_STATE_READY = 6,
        AM_STATE_CONNECT_FAILED = 8,
        AM_STATE_AUTH_FAILED = 9,
    };
    enum Result { DONE = 0, GOT_MESSAGE = 1, NO_SOCKET = -1100001, NO_LOGIN = -1100006 };

    struct Credentials {
        std::string userId, password;
        int32_t channelServerId, gameServerId, channelId;
        std::string userData;
    };
    struct Message {
        int code = 0;
        std::string data = {};
    };

    /// Starts to connect.
    AMLogin(int id, const std::string& host, int port, Credentials credentials);

    /// A `State`, 10 to 15 for a refusal, or the negative code of the step at which the socket's set-up failed.
    int getState() const { return _state; }
    /// The command leaves with the next poll. A `Result`, or a negative code while the log-in is under way.
    int send(Message command);
    /// Gives one message at most. A `Result`, or the negative code of a failed log-in.
    int poll(Message& message);
    /// 1 while the peer is there, 0 when it has gone, -1 without a socket.
    int detectSocket() const;

private:
    void follow(TcpConnection::Progress progress);
    void failToConnect();
    void step();
    void pollConnection();
    void authenticate();
    void receive();
    void readAnswer();
    void acceptKey(std::string_view digits);
    void sendCommands();
    void flush();
    int takeMessage(Message& message);

    int _id;
    Credentials _credentials;
    int _state = AM_STATE_CONNECTING;
    TcpConnection _connection;
    bool _hasSocket = true;
    bool _peerHasGone = false;
    std::vector<Message> _commands;
    std::string _unsent;  // What the socket had no room for.
    std::string _received;
    std::optional<ByteCipher> _sendCipher, _receiveCipher;
};

}  // namespace engine

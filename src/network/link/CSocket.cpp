#include "network/link/CSocket.h"

#include "base/StringUtils.h"
#include "base/log.h"

namespace engine {

using Progress = TcpConnection::Progress;
using Step = TcpConnection::Step;

static std::string textOf(const TcpConnection::Failure& failure) {
    switch (failure.step) {
        case Step::RESOLVE:
            return failure.message;
        case Step::CREATE:
            return "create socket failed!";
        case Step::NON_BLOCKING:
            return "set FIONBIO failed!";
        case Step::KEEP_ALIVE:
            return "setsockopt:keep alive failed!";
        case Step::NO_DELAY:
            return "setsockopt:no delay failed!";
        case Step::CONNECT:
            return StringUtils::format("connect faild,error code:%d", failure.error);
        case Step::POLL:
            return "connect select error";
        case Step::ASK_OUTCOME:
            return "connect getsockopt error";
        case Step::TIME_OUT:
            return "connect timeout";
        case Step::HANDSHAKE:
            break;
    }
    return StringUtils::format("getsocketopt error code%d", failure.error);
}

// --- Connecting ---

void CSocket::Connect(const std::string& host, int port, int timeOutSeconds) {
    dropConnection();
    _state = State::CONNECTING;
    log("start to connect:%s", host.c_str());
    follow(_connection.open(host, port, std::chrono::seconds(timeOutSeconds)));
}

void CSocket::ConnectAsync(const std::string& host, int port, int timeOutSeconds, ScriptCallback callback) {
    takeConnectCallback();
    if (_reportEnabled) _connectCallback = std::move(callback);
    _connecting = true;
    Connect(host, port, timeOutSeconds);
}

void CSocket::follow(Progress progress) {
    if (progress == Progress::PENDING) return;
    _state = progress == Progress::CONNECTED ? State::CONNECTED : State::CONNECT_FAILED;
    _connectResult = IsConnected() ? "connect success" : textOf(_connection.failure());
    if (IsConnected()) return;
    const Step step = _connection.failure().step;
    if (step == Step::RESOLVE) log("ERROR: getaddrinfo : %s", _connectResult.c_str());
    if (step == Step::TIME_OUT) log("%s", _connectResult.c_str());
    if (step == Step::ASK_OUTCOME || step == Step::HANDSHAKE) logError("%s", _connectResult.c_str());
}

void CSocket::reportConnection() {
    // The last thing done here: the callback may connect again, or end the socket.
    if (_connecting && _state != State::CONNECTING)
        takeConnectCallback().call("(Bs)", IsConnected(), _connectResult.c_str());
}

ScriptCallback CSocket::takeConnectCallback() {
    _connecting = false;
    return std::exchange(_connectCallback, {});
}

void CSocket::DisableReports() {
    _reportEnabled = false;
    _connectCallback = {};
}

// --- Closing ---

void CSocket::Disconnect() {
    if (_state != State::CONNECTED && _state != State::CLOSING) return Close();
    _state = State::CLOSING;
    takeConnectCallback();
}

void CSocket::Close() {
    dropConnection();
    takeConnectCallback();
}

void CSocket::dropConnection() {
    _connection.close();
    _sending.clear();
    _received.clear();
    _state = State::CLOSED;
}

void CSocket::SetError(const char* text) {
    dropConnection();
    _state = State::ERROR;
    _lastError = text;
}

void CSocket::goOnClosing() {
    // Closing over unread bytes resets the connection, and the peer might lose our last words with it.
    _received.clear();
    _connection.receive(_received.room());
    if (!Flush() || IsSendBufferEmpty()) dropConnection();
}

// --- Bytes ---

void CSocket::Update() {
    if (_state == State::CONNECTED) {
        exchange();
    } else if (_state == State::CONNECTING) {
        follow(_connection.poll());
    } else if (_state == State::CLOSING) {
        goOnClosing();
    }
}

void CSocket::exchange() {
    if (std::exchange(_readFirst, false)) {
        if (Read()) Flush();
    } else if (Flush()) {
        Read();
    }
}

bool CSocket::Flush() {
    const TcpConnection::Moved sent = _connection.send(_sending.bytes());
    _sending.take(sent.bytes);
    return !sent.broken || breakOff("Send", sent.error);
}

bool CSocket::Read() {
    const TcpConnection::Moved read = _connection.receive(_received.room());
    _received.commit(read.bytes);
    return !read.broken || breakOff("Read", read.error);
}

bool CSocket::breakOff(const char* operation, int error) {
    _connection.close();
    _state = State::ERROR;
    _lastError = StringUtils::format("%s:%d", operation, error);
    if (error == 0) {
        logError("CSocket::%s-->net disconnect error", operation);
    } else {
        logError("CSocket::%s-->net error code:%d", operation, error);
    }
    return false;
}

}  // namespace engine

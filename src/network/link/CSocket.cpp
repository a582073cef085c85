#include "network/link/CSocket.h"

#include "base/Scheduler.h"
#include "base/StringUtils.h"
#include "base/log.h"

namespace engine {

using Progress = TcpConnection::Progress;
using Step = TcpConnection::Step;

static constexpr const char* watchKey = "connect";
static constexpr float watchInterval = 0.1f;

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

CSocket::~CSocket() {
    endWatch();
}

// --- Connecting ---

void CSocket::Connect(const std::string& host, int port, int timeOutSeconds) {
    dropConnection();
    _state = State::CONNECTING;
    const Progress progress = _connection.open(host, port, std::chrono::seconds(timeOutSeconds));
    if (progress == Progress::FAILED && _connection.failure().step == Step::RESOLVE) {
        log("ERROR: getaddrinfo : %s", _connection.failure().message.c_str());
    } else {
        log("start to connect:%s", host.c_str());
    }
    follow(progress);
}

void CSocket::ConnectAsync(const std::string& host, int port, int timeOutSeconds, ScriptCallback callback) {
    endWatch();
    if (_reportEnabled) _connectCallback = std::move(callback);
    _connecting = true;
    Scheduler::getMain()->schedule([this](float) { OnConnectCheck(); }, this, watchInterval, false, watchKey);
    Connect(host, port, timeOutSeconds);
}

void CSocket::follow(Progress progress) {
    if (progress == Progress::PENDING) return;
    if (progress == Progress::CONNECTED) return settle(State::CONNECTED, "connect success");
    const Step step = _connection.failure().step;
    settle(State::CONNECT_FAILED, textOf(_connection.failure()));
    if (step == Step::TIME_OUT) log("%s", _connectResult.c_str());
    if (step == Step::ASK_OUTCOME || step == Step::HANDSHAKE) logError("%s", _connectResult.c_str());
}

void CSocket::settle(State state, std::string result) {
    _state = state;
    _connectResult = std::move(result);
    _connecting = false;
}

void CSocket::OnConnectCheck() {
    // The last thing done here: the callback may connect again, or end the socket.
    if (!_connecting) endWatch().call("(Bs)", IsConnected(), _connectResult.c_str());
}

ScriptCallback CSocket::endWatch() {
    Scheduler::getMain()->unscheduleKey(watchKey, this);
    _connecting = false;
    return std::exchange(_connectCallback, {});
}

void CSocket::DisableReports() {
    _reportEnabled = false;
    _connectCallback = {};
}

// --- Closing ---

void CSocket::Disconnect() {
    // Scripts disconnect in "OnConnectFail", before the callback has heard why: it still does.
    if (_state == State::CONNECT_FAILED || _state == State::CLOSED) return dropConnection();
    if (_state == State::CONNECTING || _state == State::ERROR) return Close();
    _state = State::CLOSING;
    endWatch();
}

void CSocket::Close() {
    dropConnection();
    endWatch();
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

CSocket::State CSocket::Update() {
    if (_state == State::CONNECTED) {
        exchange();
    } else if (_state == State::CONNECTING) {
        follow(_connection.poll());
    } else if (_state == State::CLOSING) {
        goOnClosing();
    }
    return _state;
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

#include "voice/link/AMLogin.h"

#include <cerrno>
#include <cstdio>
#include <utility>

#include "base/ByteReader.h"
#include "base/log.h"

namespace engine {

namespace {

using Progress = TcpConnection::Progress;
using Step = TcpConnection::Step;

constexpr std::chrono::seconds connectTimeOut(15);
constexpr size_t receiveCapacity = 65536;
constexpr size_t shortAnswerSize = 8, messageHeaderSize = 6, keyDigits = 16;
constexpr int firstRefusalCode = 256;

struct SetUpFailure {
    Step step;
    int state;
    const char* warning;
};
constexpr SetUpFailure setUpFailures[] = {
    {Step::CREATE, -1000002, "socket warning=[socket fail]"},
    {Step::NON_BLOCKING, -1000003, "ioctlsocket warning=[ioctlsocket fail]"},
    {Step::KEEP_ALIVE, -1000004, "setsockopt warning=[SO_KEEPALIVE fail]"},
    {Step::NO_DELAY, -1000005, "setsockopt warning=[TCP_NODELAY fail]"},
};
constexpr int unknownHostState = -1000006;

std::string bigEndian(size_t value, int width) {
    std::string bytes;
    while (width--) bytes += static_cast<char>(value >> 8 * width);
    return bytes;
}

/// Of a text that is too long for its count, what fits.
std::string counted(const std::string& text) {
    const std::string fitting = text.substr(0, UINT16_MAX);
    return bigEndian(fitting.size(), 2) + fitting;
}

std::string framed(const std::string& body) {
    return bigEndian(body.size() + 4, 4) + body;
}

}  // namespace

// --- Connecting ---

AMLogin::AMLogin(int id, const std::string& host, int port, Credentials credentials)
    : _id(id), _credentials(std::move(credentials)) {
    log("start to connect:%s", host.c_str());
    const Progress progress = _connection.open(host, port, connectTimeOut);
    if (progress == Progress::FAILED) {
        failToConnect();
        return;
    }
    _hasSocket = true;
    log("res->ai_family=%s", _connection.isIPv6() ? "AF_INET6" : "AF_INET4");
    if (progress == Progress::CONNECTED) {
        _state = AM_STATE_WORKING;
        log("Connect success=%d\n", _connection.descriptor());
    }
    log("success to connect:%s", host.c_str());
}

void AMLogin::failToConnect() {
    const TcpConnection::Failure& failure = _connection.failure();
    if (failure.step == Step::RESOLVE) {
        _state = unknownHostState;
        return logError("Connect getaddrinfo error=[%s]", failure.message.c_str());
    }
    for (const SetUpFailure& known : setUpFailures) {
        if (known.step != failure.step) continue;
        _state = known.state;
        return log("Connect %s", known.warning);
    }
    _state = AM_STATE_CONNECT_FAILED;
    logError("Connect connect error=%d\n", failure.error);
}

void AMLogin::pollConnection() {
    log("AsyncConnect Start!\n");
    const Progress progress = _connection.poll();
    if (progress == Progress::FAILED) {
        failToConnect();
    } else if (progress == Progress::CONNECTED) {
        _state = AM_STATE_WORKING;
        log("AsyncConnect Success!\n");
    }
}

int AMLogin::detectSocket() const {
    if (!_hasSocket) return -1;
    if (_state == AM_STATE_CONNECTING) return 1;  // A look would swallow the error that the next poll needs.
    const TcpConnection::Moved seen = _connection.peek();
    if (seen.broken) log("SocketState : %d, %d, %d", _connection.descriptor(), seen.error ? -1 : 0, seen.error);
    return !seen.broken;
}

// --- Logging in ---

void AMLogin::authenticate() {
    const Credentials& own = _credentials;
    log("AsyncAuth=%d; %p; %x\n", _id, static_cast<const void*>(&own), _connection.descriptor());
    log("AsyncAuth 1\n");
    _unsent = framed(bigEndian(256, 2) + bigEndian(1000, 2) + counted(own.userId) + counted(own.password) +
                     bigEndian(own.channelServerId, 4) + bigEndian(own.gameServerId, 4) + bigEndian(own.channelId, 4) +
                     counted(own.userData));
    log("GetPacketSize x=%zu\n", _unsent.size());
    log("AsyncAuth 2\n");
    log("AsyncAuth 3\n");
    _state = AM_STATE_AUTHING;
}

/// The state stays while the answer is incomplete.
void AMLogin::readAnswer() {
    if (_received.size() < shortAnswerSize) return;
    ByteReader answer(_received);
    const int length = answer.readBigEndian<int32_t>();
    const int protocol = answer.readBigEndian<uint16_t>();
    const int code = answer.readBigEndian<uint16_t>();
    if (code != 0) {
        log("ParseRecvContent head=%d; protol=%d; code=%d\n", length, protocol, code);
        const int refusal = FIRST_REFUSAL + code - firstRefusalCode;
        _state = refusal >= FIRST_REFUSAL && refusal <= LAST_REFUSAL ? refusal : AM_STATE_AUTH_FAILED;
        return;
    }

    const std::string_view content = answer.text(answer.readBigEndian<uint16_t>());
    if (!answer.ok()) return;
    log("ParseRecvContent head=%d; protol=%d; code=%d; leng=%zu\n", length, protocol, code, content.size());
    log("ParseRecvContent size=%zu; len=%zu\n", answer.left() + content.size(), content.size());
    acceptKey(content);
    _received.erase(0, answer.position());
}

void AMLogin::acceptKey(std::string_view digits) {
    log("AsyncRecv : *** \n");
    _state = digits.size() < keyDigits ? AM_STATE_AUTH_FAILED : AM_STATE_READY;
    if (_state == AM_STATE_READY) _sendCipher = _receiveCipher = ByteCipher(ByteCipher::parseKey(digits));
}

// --- Talking ---

int AMLogin::send(Message command) {
    log("Send cmd=0x%x; data=%s \n", command.code, command.data.c_str());
    if (!_hasSocket) return NO_SOCKET;
    if (_state >= AM_STATE_CONNECTING && _state <= AM_STATE_AUTHING)
        return NO_SOCKET - 1 - (_state - AM_STATE_CONNECTING);
    if (_state == AM_STATE_READY && !command.data.empty()) _commands.push_back(std::move(command));
    return DONE;
}

int AMLogin::poll(Message& message) {
    step();
    if (_state >= AM_STATE_AUTH_FAILED) return NO_LOGIN - _state;
    if (!_hasSocket) return NO_SOCKET;
    return _state == AM_STATE_READY ? takeMessage(message) : DONE;
}

void AMLogin::step() {
    if (_state == AM_STATE_CONNECTING) {
        log("ProcessAMCmd AM_STATE_CONNECTING\n");
        return pollConnection();
    }
    if (_state == AM_STATE_WORKING) {
        log("ProcessAMCmd AM_STATE_WORKING\n");
        authenticate();
    }
    if (_state == AM_STATE_AUTHING) {
        log("ProcessAMCmd AM_STATE_AUTHING\n");
        flush();
        receive();
        readAnswer();
        const bool nothingMoreComes = _peerHasGone || _received.size() == receiveCapacity;
        if (_state == AM_STATE_AUTHING && nothingMoreComes) _state = AM_STATE_AUTH_FAILED;
    }
    if (_state == AM_STATE_READY) {
        sendCommands();
        receive();
    }
}

void AMLogin::sendCommands() {
    for (const Message& command : std::exchange(_commands, {})) {
        std::string bytes = framed(bigEndian(command.code, 2) + command.data);
        _sendCipher->encipher(bytes);
        log("AsyncSend data=%s \n", command.data.c_str());
        _unsent += bytes;
    }
    flush();
}

void AMLogin::flush() {
    if (_unsent.empty()) return;
    log("DoSend : sock=%d; sendData=%p; sendLen=%zu\n", _connection.descriptor(), static_cast<void*>(_unsent.data()),
        _unsent.size());
    const TcpConnection::Moved sent = _connection.send(_unsent);
    if (sent.bytes == 0 && !sent.broken) log("DoSend=%d\n", EAGAIN);
    _unsent.erase(0, sent.broken ? std::string::npos : sent.bytes);
}

void AMLogin::receive() {
    char room[receiveCapacity];
    const TcpConnection::Moved moved = _connection.receive({room, receiveCapacity - _received.size()});
    _received.append(room, moved.bytes);
    _peerHasGone |= moved.broken;
}

int AMLogin::takeMessage(Message& message) {
    if (_received.size() < messageHeaderSize) return DONE;
    ByteCipher cipher = *_receiveCipher;  // The link's own moves on only with a whole message.
    std::string header = _received.substr(0, messageHeaderSize);
    cipher.decipher(header);
    ByteReader fields(header);
    const size_t size = std::max<size_t>(fields.readBigEndian<uint32_t>(), messageHeaderSize);
    const int code = fields.readBigEndian<uint16_t>();
    if (size > INT32_MAX || code > INT16_MAX) std::puts("nnnnn");
    if (size > receiveCapacity) {
        logError("ProcessCommand error=[message of %zu bytes]", size);
        _connection.close();
        _hasSocket = false;
        _state = AM_STATE_CONNECT_FAILED;
        return NO_SOCKET;
    }
    if (_received.size() < size) return DONE;

    std::string body = _received.substr(messageHeaderSize, size - messageHeaderSize);
    cipher.decipher(body);
    _receiveCipher = cipher;
    _received.erase(0, size);
    ByteReader content(body);
    const std::string_view data = content.text(content.readBigEndian<uint16_t>());
    if (!content.ok()) return DONE;
    message = {code, std::string(data)};
    log("ProcessCommand Content : %zu,%x,%s \n", body.size(), code, message.data.c_str());
    return GOT_MESSAGE;
}

}  // namespace engine

#include "voice/link/AMLogin.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <iterator>
#include <utility>

#include "base/ByteReader.h"
#include "base/appendBigEndian.h"
#include "base/log.h"

namespace engine {

namespace {

using Progress = TcpConnection::Progress;
using Step = TcpConnection::Step;

constexpr std::chrono::seconds connectTimeOut(15);
constexpr size_t receiveCapacity = 65536;
constexpr size_t shortAnswerSize = 8, messageHeaderSize = 6, keyDigits = 16;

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

/// What `send` and `poll` answer in a state, and the server's code that leads there. Those that aren't here answer
/// DONE.
struct StateCodes {
    int state, send, poll, refusal;
};
constexpr StateCodes stateCodes[] = {
    {AMLogin::AM_STATE_CONNECTING, -1100002, AMLogin::DONE, 0},
    {AMLogin::AM_STATE_WORKING, -1100003, AMLogin::DONE, 0},
    {AMLogin::AM_STATE_AUTHING, -1100004, AMLogin::DONE, 0},
    {AMLogin::AM_STATE_AUTH_FAILED, AMLogin::DONE, -1100015, 0},
    {10, AMLogin::DONE, -1100016, 256},
    {11, AMLogin::DONE, -1100017, 257},
    {12, AMLogin::DONE, -1100018, 258},
    {13, AMLogin::DONE, -1100019, 259},
    {14, AMLogin::DONE, -1100020, 260},
    {15, AMLogin::DONE, -1100021, 261},
};

StateCodes codesOf(int state) {
    const auto* found = std::ranges::find(stateCodes, state, &StateCodes::state);
    return found == std::end(stateCodes) ? StateCodes{state, AMLogin::DONE, AMLogin::DONE, 0} : *found;
}

int stateAfterRefusal(int code) {
    const auto* found = std::ranges::find(stateCodes, code, &StateCodes::refusal);
    return found == std::end(stateCodes) ? AMLogin::AM_STATE_AUTH_FAILED : found->state;
}

/// Of a text that is too long for its count, what fits.
void appendCounted(std::string& bytes, std::string_view text) {
    text = text.substr(0, UINT16_MAX);
    appendBigEndian(bytes, text.size(), 2);
    bytes += text;
}

std::string framed(std::string_view body) {
    std::string frame;
    appendBigEndian(frame, body.size() + 4, 4);
    return frame.append(body);
}

}  // namespace

// --- Connecting ---

AMLogin::AMLogin(int id, const std::string& host, int port, Credentials credentials)
    : _id(id), _credentials(std::move(credentials)) {
    log("start to connect:%s", host.c_str());
    follow(_connection.open(host, port, connectTimeOut));
}

void AMLogin::follow(Progress progress) {
    if (progress == Progress::FAILED) return failToConnect();
    if (progress == Progress::PENDING) return;
    _state = AM_STATE_WORKING;
    log("res->ai_family=%s", _connection.isIPv6() ? "AF_INET6" : "AF_INET4");
    log("Connect success=%d\n", _connection.descriptor());
}

void AMLogin::failToConnect() {
    const TcpConnection::Failure& failure = _connection.failure();
    _hasSocket = false;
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
    // One that was under way counts as a socket whose peer has gone.
    _hasSocket = failure.step != Step::CONNECT;
    logError("Connect connect error=%d\n", failure.error);
}

void AMLogin::pollConnection() {
    log("AsyncConnect Start!\n");
    follow(_connection.poll());
    if (_state == AM_STATE_WORKING) log("AsyncConnect Success!\n");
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
    std::string request;
    for (const int number : {256, 1000}) appendBigEndian(request, number, 2);
    appendCounted(request, own.userId);
    appendCounted(request, own.password);
    for (const int32_t server : {own.channelServerId, own.gameServerId, own.channelId})
        appendBigEndian(request, server, 4);
    appendCounted(request, own.userData);
    _unsent = framed(request);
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
        _state = stateAfterRefusal(code);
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
    if (_state == AM_STATE_READY && !command.data.empty()) _commands.push_back(std::move(command));
    return codesOf(_state).send;
}

int AMLogin::poll(Message& message) {
    step();
    if (const int failure = codesOf(_state).poll) return failure;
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
        std::string content;
        appendBigEndian(content, command.code, 2);
        std::string bytes = framed(content + command.data);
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

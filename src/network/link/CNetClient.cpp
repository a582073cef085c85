#include "network/link/CNetClient.h"

#include <algorithm>

#include "base/RefPtr.h"
#include "base/StringUtils.h"
#include "base/log.h"
#include "base/utils.h"
#include "files/plainFiles.h"
#include "network/link/networkDump.h"
#include "network/link/recordFile.h"
#include "platform/MessageBox.h"
#include "platform/WindowListener.h"

namespace engine {

using Outcome = GameFrameReader::Outcome;

// What "OnServerCmd" may answer.
static constexpr uint8_t enoughForNow = 1, doesNotCount = 2;
/// Of piled-up commands, and of replayed ones.
static constexpr int keptCommandsPerCall = 8;

// --- Receiving ---

void CNetClient::ProcessServerCmd() {
    const RefPtr<CNetClient> alive(this);
    if (_replaying) replaySome();
    if (!SocketStep()) return;
    const HandledTraffic handled(_command, _reader.rawBody());
    dispatchReceived(dispatchPiledUp());
    while (_paused && ReadFrame()) PileUp();
}

std::string_view CNetClient::Process() {
    const RefPtr<CNetClient> alive(this);
    return SocketStep() ? _socket.received().take(_socket.GetUnreadBytes()) : std::string_view();
}

void CNetClient::dispatchFirstOf(std::deque<CServerCommand>& commands) {
    _command = std::move(commands.front());
    commands.pop_front();
    Dispatch();
}

int CNetClient::dispatchPiledUp() {
    int count = 0;
    for (; count < keptCommandsPerCall && !_paused && !_piledUp.empty(); ++count) dispatchFirstOf(_piledUp);
    return count;
}

void CNetClient::dispatchReceived(int alreadyCounted) {
    // Under a limit above 8, new commands would overtake those that are still piled up.
    for (int count = alreadyCounted; count < _commandsPerCall && !_paused && _piledUp.empty() && ReadFrame();) {
        const uint8_t answer = Dispatch();
        if (answer == enoughForNow) return;
        if (answer != doesNotCount) ++count;
    }
}

void CNetClient::PileUp() {
    bool taken = false;
    scriptMethod("OnSpecialServerCmd").call(taken, "(i)", _command.id());
    if (!taken && _command) _piledUp.push_back(std::move(_command));
    _command.clear();
}

void CNetClient::DrainBeforeError() {
    if (_paused) return;
    const HandledTraffic handled(_command, _reader.rawBody());
    while (!_piledUp.empty()) dispatchFirstOf(_piledUp);
    while (ReadFrame()) Dispatch();
}

void CNetClient::IgnoreAllPileUp() {
    const RefPtr<CNetClient> alive(this);
    if (!SocketStep()) return;
    _piledUp.clear();
    // Each frame is still read: the cipher and the dictionary depend on it.
    do {
        _command.clear();
    } while (ReadFrame());
}

bool CNetClient::ReadFrame() {
    const Outcome outcome = _reader.read(_socket.received(), _command);
    if (outcome != Outcome::COMMAND && outcome != Outcome::INCOMPLETE) breakOver(outcome);
    return outcome == Outcome::COMMAND;
}

static void reportBrokenChain(std::string_view rawBody) {
    const std::string digits = BytesToHex(rawBody.substr(0, 65536));
    const std::string text =
        StringUtils::format("decompress data failed!:lastEncodeCmdLen:%zu encodeData:", digits.size());
    logError("%s%s", text.c_str(), digits.c_str());
    // Without a window the message would end the program, which no peer may do.
    if (windowListener().isGameWindowOpen()) MessageBox(text, "error!");
}

void CNetClient::breakOver(Outcome outcome) {
    _reader.forgetHalfReadFrame();
    _socket.SetError(outcome == Outcome::BAD_LENGTH ? "frame error" : "decompress error");
    if (outcome == Outcome::BROKEN_CHAIN) reportBrokenChain(_reader.rawBody());
    if (outcome == Outcome::EXPANDS_TOO_FAR) logError("Decompress size exceed!");
}

// --- Sending ---

int CNetClient::SendPacket() {
    const std::string_view packet = _packet.BuildSmall();
    if (!_sendKeystream) return _socket.Write(packet);
    return sendEnciphered(packet, [this](std::string& bytes) { _sendKeystream->ApplyKeystream(bytes); });
}

void CNetClient::SetSeed(uint32_t seed) {
    _reader.secure(seed);
    _sendKeystream.emplace(seed, Keystream::Direction::SEND);
}

// --- Record and replay ---

bool CNetClient::CreateRecord(const std::string& path, int version) {
    if (!createRecordFile(path, std::max(version, 0))) return false;
    _recordPath = path;
    return true;
}

void CNetClient::WriteRecord() {
    if (!_replaying && !_recordPath.empty() && _command) appendToRecordFile(_recordPath, _command);
}

int CNetClient::LoadReplay(const std::string& path) {
    const std::optional<std::string> bytes = readPlainFile(path);
    if (!bytes) return -1;
    std::optional<Recording> recording = readRecording(*bytes);
    if (!recording) {
        logError("Replay Parse file Error! :%s", path.c_str());
        return -1;
    }
    log("All Record Cmd num:%zu", recording->commands.size());
    std::ranges::move(recording->commands, std::back_inserter(_replay));
    _replaying = true;
    return static_cast<int>(recording->version);
}

void CNetClient::StopReplay() {
    if (!std::exchange(_replaying, false)) return;
    _command.clear();
    _replay.clear();
}

void CNetClient::replaySome() {
    const HandledTraffic handled(_command, _reader.rawBody());
    for (int count = 0; count < keptCommandsPerCall && !_replay.empty(); ++count) dispatchFirstOf(_replay);
    if (!_replay.empty()) return;
    _replaying = false;
    scriptMethod("OnReplayEnd").call("()");
}

}  // namespace engine

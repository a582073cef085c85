#pragma once

#include <deque>

#include "network/link/GameFrameReader.h"
#include "network/link/ServerLink.h"

namespace engine {

/// The link to the game server. Scripts let it work once a frame; it hands them a limited number of commands each
/// time, keeps commands while it is paused, and records and replays them.
class CNetClient : public ServerLink {
public:
    /// For all clients: how many commands one call dispatches.
    static void setCommandsPerCall(uint8_t count) { _commandsPerCall = count; }

    void ProcessServerCmd();
    /// For streams without frames: all that has come, as it came.
    std::string_view Process();
    /// The number of bytes queued; 0 when there is no room or no packet.
    int SendPacket();
    /// Switches secure mode on, for good.
    void SetSeed(uint32_t seed);
    void setExtendedLengthBytes(int count) { _reader.setExtendedLengthBytes(count); }

    /// Commands that come during a pause are offered to "OnSpecialServerCmd", and piled up unless that takes them.
    void Pause(bool paused) { _paused = paused; }
    void IgnoreAllPileUp();

    bool CreateRecord(const std::string& path, int version);
    /// Appends the current command.
    void WriteRecord();
    void StopRecord() { _recordPath.clear(); }
    /// The file's version, or -1.
    int LoadReplay(const std::string& path);
    void StopReplay();

private:
    void DrainBeforeError() override;
    void forgetHalfReadFrame() override { _reader.forgetHalfReadFrame(); }

    bool ReadFrame();
    void breakOver(GameFrameReader::Outcome outcome);
    void dispatchFirstOf(std::deque<CServerCommand>& commands);
    int dispatchPiledUp();
    void dispatchReceived(int alreadyCounted);
    void PileUp();
    void replaySome();

    static inline uint8_t _commandsPerCall = 8;

    GameFrameReader _reader;
    std::optional<Keystream> _sendKeystream;
    std::deque<CServerCommand> _piledUp;
    bool _paused = false;

    std::string _recordPath;  // Empty while nothing is recorded.
    std::deque<CServerCommand> _replay;
    bool _replaying = false;
};

}  // namespace engine

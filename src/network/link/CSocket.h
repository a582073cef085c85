#pragma once

#include <string>

#include "network/TcpConnection.h"
#include "network/link/ByteRing.h"
#include "script/ScriptCallback.h"

namespace engine {

/// The connection under a server link, with the bytes that wait on either side. Nothing moves but in Update.
class CSocket {
public:
    enum class State { CONNECTED, CONNECTING, CLOSED, CONNECT_FAILED, CLOSING, ERROR };

    void Connect(const std::string& host, int port, int timeOutSeconds = 0);
    /// The callback hears (connected, text) in the first `reportConnection` after the step that settles it. A time-out
    /// of 0 is none.
    void ConnectAsync(const std::string& host, int port, int timeOutSeconds, ScriptCallback callback);
    /// What is queued is still sent, over the next steps.
    void Disconnect();
    /// At once, and without a report.
    void Close();
    /// The stream makes no sense any more: what was received goes with the connection.
    void SetError(const char* text);
    /// For good.
    void DisableReports();

    void Update();
    /// Tells the callback of an asynchronous connection how it went.
    void reportConnection();
    /// The next step reads before it sends.
    void MaskCheck() { _readFirst = true; }
    /// The number of bytes queued: all, or 0 when there is no room for them.
    int Write(std::string_view bytes) { return _sending.write(bytes) ? static_cast<int>(bytes.size()) : 0; }
    bool hasRoomFor(size_t count) const { return count <= _sending.freeSpace(); }
    ByteRing& received() { return _received; }

    State state() const { return _state; }
    bool IsConnected() const { return _state == State::CONNECTED; }
    /// Has the callback of an asynchronous connection still to hear how it went?
    bool IsConnecting() const { return _connecting; }
    bool IsSendBufferEmpty() const { return _sending.size() == 0; }
    size_t GetUnreadBytes() const { return _received.size(); }
    std::string TakeLastError() { return std::exchange(_lastError, "none"); }

private:
    void follow(TcpConnection::Progress progress);
    ScriptCallback takeConnectCallback();
    void dropConnection();

    void exchange();
    void goOnClosing();
    bool Flush();
    bool Read();
    bool breakOff(const char* operation, int error);

    TcpConnection _connection;
    State _state = State::CLOSED;
    ByteRing _sending;
    ByteRing _received;
    std::string _lastError = "none";
    bool _readFirst = false;

    ScriptCallback _connectCallback;
    std::string _connectResult;
    bool _connecting = false;
    bool _reportEnabled = true;
};

}  // namespace engine

#include <algorithm>

#include "base/gbk.h"
#include "bindings/network/linkBindings.h"
#include "files/FileUtils.h"
#include "network/link/CNetClient.h"
#include "network/ping/Pinger.h"
#include "script/ScriptModule.h"
#include "script/forgivingMethod.h"
#include "script/scriptErrors.h"

namespace engine {

namespace {

/// A command that a script took from its client, to read it later.
class KeptCommand : public Ref {
public:
    CServerCommand& command() { return _command; }

private:
    CServerCommand _command;
};

// Most of this module reports wrong arguments and goes on, so that one bad field doesn't end a whole handler.
template <FixedText Name, auto Function, PyObject* (*OnError)() = logAndNone>
constexpr ScriptMethod forgiving(auto... keywords) {
    return forgivingEntry<MethodEntry<"C_net", Name, Function>, OnError>(Name.text, keywords...);
}

template <FixedText Name, auto Function>
constexpr ScriptMethod strict() {
    return method<"C_net", Name, Function>(Name.text);
}

size_t countOf(int count) {
    return std::max(count, 0);
}

// The readers that both types have.

template <typename Holder>
int commandLength(Holder& holder) {
    return static_cast<int>(holder.command().body().size());
}
template <typename Holder>
std::string_view unpackString(Holder& holder, int count) {
    return holder.command().readText(countOf(count));
}
template <typename Holder>
std::string unpackUtf8String(Holder& holder, int count) {
    return GBKToUTF8(std::string(unpackString(holder, count)));
}
template <typename Holder>
PyObject* unpackBinaryString(Holder& holder, int count) {
    return toScript(std::string_view(holder.command().readPadded(countOf(count))));
}
template <typename Holder>
int32_t unpackInt(Holder& holder, int count) {
    return static_cast<int32_t>(holder.command().readLittleEndian(countOf(count)));
}
template <typename Holder>
int unpackSignedChar(Holder& holder) {
    return static_cast<int8_t>(holder.command().readLittleEndian(1));
}
template <typename Holder>
int unpackBit(Holder& holder, int offset, int count) {
    return holder.command().ReadBits(offset, count);
}

// CNetClient.

PyObject* process(CNetClient& client) {
    const std::string_view bytes = client.Process();
    if (bytes.empty()) Py_RETURN_NONE;
    return toScript(bytes);
}

void connectAsync(CNetClient& client, const char* host, int port, int timeOut, PyObject* callback) {
    connectLinkAsync(client, host, port, timeOut, callback, "Can't call ConnectAsync!!");
}

PyObject* unpackLong(CNetClient& client, int count) {
    return PyLong_FromLongLong(static_cast<int64_t>(client.command().readLittleEndian(countOf(count))));
}

void addInt(CNetClient& client, int value, int count) {
    client.packet().appendLittleEndian(value, countOf(count) & 0xFF);
}

void addBinaryString(CNetClient& client, std::string_view bytes, int count) {
    client.packet().Append(bytes, countOf(count) & 0xFFFF);
}

PyObject* packetDataForUnpack(CNetClient& client) {
    return toScript(std::string_view(client.packet().asFrameBody()));
}

size_t setPacketDataForUnpack(CNetClient& client, std::string_view data, Opt<int> id) {
    if (!client.command().isAtEnd()) return 0;
    client.command().assign(static_cast<uint8_t>(id), data);
    return data.size();
}

bool createRecordFile(CNetClient& client, const std::string& name, int version) {
    return client.CreateRecord(FileUtils::getInstance()->fullPathForFilename(name), version);
}

int replay(CNetClient& client, const std::string& name) {
    return client.LoadReplay(FileUtils::getInstance()->fullPathForFilename(name));
}

constexpr ScriptMethod clientMethods[] = {
    strict<"ProcessServerCmd", [](CNetClient& c) { c.ProcessServerCmd(); }>().about(
        "To be called once a frame: nothing is sent or received outside of it."),
    strict<"Process", process>(),
    forgiving<"Connect(host, port)", [](CNetClient& c, const char* host, int port) { c.Connect(host, port); }>(),
    strict<"ConnectAsync(host, port, seconds, callback)", connectAsync>(),
    strict<"Disconnect", [](CNetClient& c) { c.socket().Disconnect(); }>(),
    strict<"GetIsConnecting", [](CNetClient& c) { return c.socket().IsConnecting(); }>(),
    strict<"IsConnected", [](CNetClient& c) { return c.socket().IsConnected(); }>(),
    strict<"IsSent", [](CNetClient& c) { return c.socket().IsSendBufferEmpty(); }>(),
    strict<"GetLastErrInfo", [](CNetClient& c) { return c.socket().TakeLastError(); }>(),
    strict<"GetNotProcessDataBytes", [](CNetClient& c) { return c.socket().GetUnreadBytes(); }>(),
    strict<"MaskCheckSocket", [](CNetClient& c) { c.socket().MaskCheck(); }>(),
    strict<"Destroy", [](CNetClient& c) { c.Destroy(); }>(),

    strict<"IsUnpackEnd", [](CNetClient& c) { return c.command().isAtEnd(); }>(),
    strict<"GetCmdLen", commandLength<CNetClient>>(),
    forgiving<"UnpackString(byteCount)", unpackString<CNetClient>>(),
    forgiving<"UnpackUTF8String(byteCount)", unpackUtf8String<CNetClient>>(),
    forgiving<"UnpackBinaryString(byteCount)", unpackBinaryString<CNetClient>>(),
    forgiving<"UnpackInt(byteCount)", unpackInt<CNetClient>>(),
    strict<"UnpackLong(byteCount)", unpackLong>(),
    strict<"UnpackSignedChar", unpackSignedChar<CNetClient>>(),
    forgiving<"UnpackBit(firstBit, bitCount)", unpackBit<CNetClient>>(),

    forgiving<"PacketPrepare(command)",
              [](CNetClient& c, int id) { c.packet().ResetSmall(static_cast<uint8_t>(id)); }>(),
    forgiving<"PacketAddI(value, byteCount)", addInt>(),
    forgiving<"PacketAddS(text, byteCount)",
              [](CNetClient& c, const char* text, int n) { c.packet().Append(text, countOf(n)); }>(),
    forgiving<"PacketAddBinaryS(data, byteCount)", addBinaryString>(),
    strict<"PacketSend", [](CNetClient& c) { return c.SendPacket(); }>(),
    forgiving<"NakedSend(data)", [](CNetClient& c, std::string_view bytes) { return c.socket().Write(bytes); },
              logAndZero>(),
    strict<"GetPacketData", [](CNetClient& c) { return c.packet().payload(); }>(),
    strict<"GetPacketDataForUnpack", packetDataForUnpack>(),
    forgiving<"SetPacketDataForUnpack(data)", setPacketDataForUnpack>("cmd"),

    forgiving<"SetSeed(seed)", [](CNetClient& c, int seed) { c.SetSeed(seed); }>().about(
        "Enciphers the link from here on."),
    strict<"SetSeed2(veiledSeed)", [](CNetClient& c, uint32_t value) { c.SetSeed(Keystream::unveilSeed(value)); }>(),
    forgiving<"SetMaxLenBytes(byteCount)", [](CNetClient& c, int count) { c.setExtendedLengthBytes(count); }>(),
    forgiving<"SetScriptVersion(version)",
              [](CNetClient& c, int version) { c.setExtendedLengthBytes(version == 1 ? 3 : 2); }>(),
    forgiving<"Pause(paused)", [](CNetClient& c, int paused) { c.Pause(paused != 0); }>().about(
        "Commands then go to OnSpecialServerCmd, and wait unless that takes them."),
    strict<"IgnoreAllPileUpCmd", [](CNetClient& c) { c.IgnoreAllPileUp(); }>(),

    forgiving<"CreateRecordFile(file, version)", createRecordFile>(),
    strict<"WriteRecordFile", [](CNetClient& c) { c.WriteRecord(); }>(),
    strict<"StopRecord", [](CNetClient& c) { c.StopRecord(); }>(),
    forgiving<"Replay(file)", replay>(),
    strict<"StopReplay", [](CNetClient& c) { c.StopReplay(); }>(),
};

ScriptType cNetClient{
    .name = "CNetClient",
    .methods = clientMethods,
    .ancestor = nullptr,
    .creator = {.signature = {.arguments = "()"}, .initialise = guarded<initialiseLink<CNetClient>>},
};

// CServerCommand.

int initialiseKeptCommand(PyObject* self, PyObject* arguments, PyObject*) {
    PyWrapper& wrapper = PyWrapper::enter(self);
    const auto kept = RefPtr<KeptCommand>::adopt(new KeptCommand);
    wrapper.unlink();
    wrapper.link(kept);
    PyObject* source = nullptr;
    if (!PyArg_ParseTuple(arguments, "O", &source)) ReportPyError();
    const PyWrapper* holder = source ? PyWrapper::from(source) : nullptr;
    if (auto* client = dynamic_cast<CNetClient*>(holder ? holder->object : nullptr)) {
        std::swap(kept->command(), client->command());
    }
    return 0;
}

constexpr ScriptMethod commandMethods[] = {
    strict<"GetCmd", [](KeptCommand& kept) { return kept.command().id(); }>(),
    strict<"GetCmdLen", commandLength<KeptCommand>>(),
    forgiving<"UnpackString(byteCount)", unpackString<KeptCommand>>(),
    forgiving<"UnpackUTF8String(byteCount)", unpackUtf8String<KeptCommand>>(),
    forgiving<"UnpackBinaryString(byteCount)", unpackBinaryString<KeptCommand>>(),
    forgiving<"UnpackInt(byteCount)", unpackInt<KeptCommand>>(),
    strict<"UnpackSignedChar", unpackSignedChar<KeptCommand>>(),
    forgiving<"UnpackBit(firstBit, bitCount)", unpackBit<KeptCommand>>(),
};

ScriptType cServerCommand{
    .name = "CServerCommand",
    .methods = commandMethods,
    .ancestor = nullptr,
    .creator = {.signature = {.arguments = "(link)"}, .initialise = guarded<initialiseKeptCommand>},
};

// The module.

Pinger::Code ping(const std::string& hosts, int count, int interval, int timeOut, Opt<bool> includeIPv6) {
    const PingTask::Plan plan{count > 0 ? count : 2, std::chrono::milliseconds(interval > 0 ? interval : 500),
                              std::chrono::milliseconds(timeOut > 0 ? timeOut : 3000)};
    return Pinger::getInstance().StartPing(hosts, plan, includeIPv6);
}

constexpr ScriptMethod netMethods[] = {
    forgivingEntry<FunctionEntry<ping>>("Ping(hosts, count, interval, timeOut)", "includeIPv6")
        .about("The interval and the time-out are milliseconds."),
    function<[] { return Pinger::getInstance().GetPingResult(); }>("GetPingResult"),
};

}  // namespace

void makeNetModule() {
    PyObject* module = makeScriptModule("C_net", netMethods);
    if (module && cNetClient.addTo(module)) cServerCommand.addTo(module);
}

}  // namespace engine

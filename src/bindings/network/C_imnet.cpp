#include <cstdio>

#include "bindings/network/linkBindings.h"
#include "network/link/CNet.h"
#include "script/ScriptModule.h"

namespace engine {

static void connectAsyncToIm(CNet& link, const char* host, int port, int timeOut, PyObject* callback) {
    connectLinkAsync(link, host, port, timeOut, callback, "IM CNet Can't call ConnectAsync!!");
}

/// Always 32 bits without a sign, also when a sign was extended to them.
template <bool ExtendsSign>
static PyObject* unpackInteger(CNet& link, uint32_t width) {
    if (!isIntegerWidth(width)) {
        return PyErr_Format(PyExc_ValueError, "%s not support %d bypte decompress!",
                            ExtendsSign ? "UnpackInt" : "UnpackUInt", static_cast<int>(width));
    }
    auto value = static_cast<uint32_t>(link.command().readBigEndian(width));
    if (ExtendsSign && width == 1) value = static_cast<int8_t>(value);
    if (ExtendsSign && width == 2) value = static_cast<int16_t>(value);
    return toScript(value);
}

static std::string_view unpackLinkString(CNet& link) {
    return link.command().readCounted();
}

static void addSigned(CNet& link, int64_t value, uint32_t width) {
    link.packet().appendBigEndian(value, width);
}

static PyObject* addUnsigned(CNet& link, PyObject* number, uint32_t width) {
    unsigned long long value;
    if (!parseArgument(number, "K", &value)) return nullptr;
    link.packet().appendBigEndian(value, width);
    Py_RETURN_NONE;
}

static void addString(CNet& link, const std::string& text) {
    link.packet().appendCounted(text, text.size());
}

static void addBinaryStringToLink(CNet& link, std::string_view bytes, uint32_t count) {
    link.packet().appendCounted(bytes, count);
}

static constexpr ScriptMethod linkMethods[] = {
    method<"CNet", "ConnectAsync", connectAsyncToIm>("ConnectAsync(host, port, seconds, callback)"),
    method<"CNet", "Close", [](CNet& link) { link.Close(); }>("Close"),
    method<"CNet", "SetCryptKey", [](CNet& link, const char* key) { link.SetCryptKey(key); }>("SetCryptKey(key)"),
    method<"CNet", "ProcessServerCmd", [](CNet& link) { link.ProcessServerCmd(); }>("ProcessServerCmd"),
    method<"CNet", "UnpackInt", unpackInteger<true>>("UnpackInt(byteCount)"),
    method<"CNet", "UnpackUInt", unpackInteger<false>>("UnpackUInt(byteCount)"),
    method<"CNet", "UnpackString", unpackLinkString>("UnpackString"),
    method<"CNet", "UnpackBinaryString", unpackLinkString>("UnpackBinaryString"),
    method<"CNet", "PacketPrepare", [](CNet& link, uint32_t id) { link.packet().ResetLarge(id); }>(
        "PacketPrepare(command)"),
    method<"CNet", "PacketAddI", addSigned>("PacketAddI(value, byteCount)"),
    method<"CNet", "PacketAddUI", addUnsigned>("PacketAddUI(value, byteCount)"),
    method<"CNet", "PacketAddS", addString>("PacketAddS(text)"),
    method<"CNet", "PacketAddBinaryS", addBinaryStringToLink>("PacketAddBinaryS(data, byteCount)"),
    method<"CNet", "PacketSend", [](CNet& link) { return link.SendFrame(); }>("PacketSend"),
    method<"CNet", "OpenLog", [](CNet&, const char*) {}>("OpenLog(file)"),
};

static ScriptType cNet{
    .name = "CNet",
    .methods = linkMethods,
    .ancestor = nullptr,
    .creator = {.signature = {.arguments = "()"}, .initialise = guarded<initialiseLink<CNet>>},
    .documentation = "游戏客户端向战盟服务器进行收包/发包的类",
};

void makeImNetModule() {
    PyObject* module = makeScriptModule("C_imnet", {});
    if (!module) return;
    PyModule_AddStringConstant(module, "__doc__", "游戏客户端与战盟服务器进行交互的封装模块");
    if (!cNet.addTo(module)) std::printf("%s类初始化失败\n", cNet.name);
}

}  // namespace engine

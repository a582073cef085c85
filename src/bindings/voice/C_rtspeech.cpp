#include <map>

#include "base/log.h"
#include "bindings/voice/answering.h"
#include "network/whenScriptsEnd.h"
#include "script/ScriptModule.h"
#include "script/ScriptType.h"
#include "voice/link/AMLogin.h"

namespace engine {

extern ScriptType cRealtimeSpeechEngine;

/// By the number that the scripts chose; they end with the scripts.
static std::map<int, AMLogin>& logins() {
    static auto* const all = [] {
        whenScriptsEnd([] { logins().clear(); });
        return new std::map<int, AMLogin>;
    }();
    return *all;
}

static AMLogin* find(int id) {
    const auto found = logins().find(id);
    return found == logins().end() ? nullptr : &found->second;
}

static int LoginAMServer(int id, const char* host, int port, const char* user, const char* password, int channelServer,
                         int gameServer, int channel, std::string_view data) {
    log("LoginAMServer : loginId=%d, ip=%s, port=%d, userid=%s, password=***, csid=%d, gsid=%d, chid=%d, "
        "userdata=***, userdatalen=%zu\n",
        id, host, port, user, channelServer, gameServer, channel, data.size());
    logins().erase(id);
    logins().try_emplace(id, id, host, port,
                         AMLogin::Credentials{user, password, channelServer, gameServer, channel, std::string(data)});
    return 0;
}

static int LogoutAMServer(int id) {
    log("LogoutAMServer\n");
    logins().erase(id);
    return 0;
}

static int GetAMLoginState(int id) {
    return find(id) ? find(id)->getState() : 0;
}

static int SendToAMServer(int id, int command, std::string_view data) {
    AMLogin::Message message{command, std::string(data)};
    log("SendToAMServer : 0x%x, %s\n", command, message.data.c_str());
    return find(id) ? find(id)->send(std::move(message)) : AMLogin::NO_SOCKET;
}

static PyObject* outcome(int result, const AMLogin::Message& message = {}) {
    return Py_BuildValue("(iis#n)", result, message.code, message.data.data(), std::ssize(message.data),
                         std::ssize(message.data));
}

static PyObject* RecvFromAMServer(int id) {
    AMLogin::Message message;
    const int result = find(id) ? find(id)->poll(message) : AMLogin::NO_LOGIN;
    return outcome(result, message);
}

static int ClientSocketDetect(int id) {
    return find(id) ? find(id)->detectSocket() : -1;
}

template <FixedText Name>
static PyObject* refuse() {
    const std::string name(ScriptSignature{Name.text}.callName());
    logError("Py_%s", name.c_str());
    ReportPyError();
    return name == "RecvFromAMServer" ? outcome(-1) : toScript(-1);
}

template <FixedText Name, auto Function>
static constexpr ScriptMethod entry() {
    return answeringFunction<Function, refuse<Name>>(Name.text);
}

static constexpr ScriptMethod rtspeechMethods[] = {
    entry<"LoginAMServer(login, host, port, user, password, channelServer, gameServer, channel, data)",
          LoginAMServer>(),
    entry<"LogoutAMServer(login)", LogoutAMServer>(),
    entry<"GetAMLoginState(login)", GetAMLoginState>(),
    entry<"SendToAMServer(login, command, data)", SendToAMServer>(),
    entry<"RecvFromAMServer(login)", RecvFromAMServer>(),
    entry<"ClientSocketDetect(login)", ClientSocketDetect>(),
};

void makeRealtimeSpeechModule() {
    PyObject* module = makeScriptModule("C_rtspeech", rtspeechMethods);
    if (!module || !cRealtimeSpeechEngine.addTo(module)) ReportPyError();
}

}  // namespace engine

#include "bindings/voice/answering.h"
#include "script/ScriptType.h"
#include "voice/services/SimpleSpeechHttpEngine.h"

namespace engine {

using Carrier = SimpleSpeechHttpEngine;
using Text = const std::string&;

template <FixedText Operation, auto Function, PyObject* (*OnError)() = logAndNone>
static constexpr ScriptMethod carrierMethod(const char* name) {
    return answeringMethod<"SimpleSpeechHttpEngine", Operation, Function, OnError>(name);
}

static int download(Carrier& carrier, Text path, Text url) {
    carrier.download(path, url);
    return 1;
}

static int downloadEx(Carrier& carrier, Text path, Text url) {
    carrier.downloadEx(path, url);
    return 0;
}

static constexpr ScriptMethod carrierMethods[] = {
    function<[] { return Carrier::getInstance(); }>("GetInstance"),
    function<[] { Carrier::destroyInstance(); }>("Destroy"),
    carrierMethod<"registerCallbackObj", [](Carrier& c, PyObject* object) { c.registerCallbackObj(object); }>(
        "RegisterCallbackObj"),

    carrierMethod<"upload", [](Carrier& c, Text path, Text url) -> int { return c.upload(path, url); },
                  logAndAnswer<0>>("Upload"),
    carrierMethod<"uploadEx", [](Carrier& c, Text path, Text url) { return c.uploadEx(path, url); }, logAndAnswer<0>>(
        "UploadEx"),
    carrierMethod<"getUploadStatus", [](Carrier& c, Text path) { return c.getUploadStatus(path); }, logAndAnswer<-1>>(
        "GetUploadStatus"),
    carrierMethod<"clearUploadStatus", [](Carrier& c, Text path) { c.clearUploadStatus(path); }>("ClearUploadStatus"),
    method<"SimpleSpeechHttpEngine", "getUploadUrl", [](Carrier& c, Text path) { return c.getUploadUrl(path); }>(
        "GetUploadUrl"),

    carrierMethod<"download", download, logAndAnswer<0>>("Download"),
    carrierMethod<"downloadEx", downloadEx, logAndAnswer<0>>("DownloadEx"),
    carrierMethod<"getDownloadStatus", [](Carrier& c, Text path) { return c.getDownloadStatus(path); },
                  logAndAnswer<-1>>("GetDownloadStatus"),
    carrierMethod<"clearDownloadStatus", [](Carrier& c, Text path) { c.clearDownloadStatus(path); }>(
        "ClearDownloadStatus"),
    carrierMethod<"setOutTime", [](Carrier& c, int seconds) { c.setOutTime(seconds); }>("SetOutTime"),
    carrierMethod<"getOutTime", [](Carrier& c) { return c.getOutTime(); }>("GetOutTime"),
};

ScriptType cSpeechHttpEngine{
    .name = "CSimpleSpeechHttpEngine",
    .wraps = &scriptTypeOf<Carrier>,
    .methods = carrierMethods,
};

}  // namespace engine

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
        "RegisterCallbackObj(delegate)"),

    carrierMethod<"upload", [](Carrier& c, Text path, Text url) -> int { return c.upload(path, url); },
                  logAndAnswer<0>>("Upload(file, url)"),
    carrierMethod<"uploadEx", [](Carrier& c, Text path, Text url) { return c.uploadEx(path, url); }, logAndAnswer<0>>(
        "UploadEx(file, url)"),
    carrierMethod<"getUploadStatus", [](Carrier& c, Text path) { return c.getUploadStatus(path); }, logAndAnswer<-1>>(
        "GetUploadStatus(file)"),
    carrierMethod<"clearUploadStatus", [](Carrier& c, Text path) { c.clearUploadStatus(path); }>(
        "ClearUploadStatus(file)"),
    method<"SimpleSpeechHttpEngine", "getUploadUrl", [](Carrier& c, Text path) { return c.getUploadUrl(path); }>(
        "GetUploadUrl(file)"),

    carrierMethod<"download", download, logAndAnswer<0>>("Download(file, url)"),
    carrierMethod<"downloadEx", downloadEx, logAndAnswer<0>>("DownloadEx(file, url)"),
    carrierMethod<"getDownloadStatus", [](Carrier& c, Text path) { return c.getDownloadStatus(path); },
                  logAndAnswer<-1>>("GetDownloadStatus(file)"),
    carrierMethod<"clearDownloadStatus", [](Carrier& c, Text path) { c.clearDownloadStatus(path); }>(
        "ClearDownloadStatus(file)"),
    carrierMethod<"setOutTime", [](Carrier& c, int seconds) { c.setOutTime(seconds); }>("SetOutTime(seconds)"),
    carrierMethod<"getOutTime", [](Carrier& c) { return c.getOutTime(); }>("GetOutTime"),
};

ScriptType cSpeechHttpEngine{
    .name = "CSimpleSpeechHttpEngine",
    .wraps = &scriptTypeOf<Carrier>,
    .methods = carrierMethods,
};

}  // namespace engine

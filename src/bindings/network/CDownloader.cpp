#include "bindings/network/transferArguments.h"
#include "network/http/Downloader.h"
#include "script/ScriptType.h"

namespace engine {

static void performDownload(Downloader& downloader, const std::string& url, const std::string& folder,
                            const OptionalText& name, const TextList& headers, const OptionalText& address,
                            Opt<int64_t, -1> maxSpeed, const OptionalText& proxy) {
    downloader.performDownload({
        .options = {.url = url,
                    .headers = headers.texts,
                    .fallbackAddress = address.value_or(""),
                    .proxy = proxy.value_or("")},
        .folder = folder,
        .name = name.value_or(""),
        .maxSpeed = maxSpeed,
    });
}

static void setCallbacks(Downloader& downloader, PyObject* success, PyObject* failure, PyObject* progress) {
    downloader.setCallbacks(ScriptCallback(success), ScriptCallback(failure), ScriptCallback(progress));
}

static constexpr ScriptMethod downloaderMethods[] = {
    method<"Downloader", "setMaxDownloadSpeed",
           [](Downloader& downloader, int64_t speed) { return downloader.setMaxDownloadSpeed(speed); }>(
        "SetMaxDownloadSpeed(bytesPerSecond)"),
    method<"Downloader", "performDownload", performDownload>("PerformDownload(url, folder)", "saveFileName",
                                                             "headerList", "ip", "maxSpeed", "proxy"),
    method<"Downloader", "setCallbackFunc", setCallbacks>("SetCallbackFunc(success, failure, progress)"),
};

extern ScriptType cDownloader;
ScriptType cDownloader{
    .name = "CDownloader",
    .wraps = &scriptTypeOf<Downloader>,
    .methods = downloaderMethods,
    .creator = creator<[] { return RefPtr<Downloader>::adopt(new Downloader); }>(),
};

}  // namespace engine

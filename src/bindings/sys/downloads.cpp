#include "bindings/network/transferArguments.h"
#include "bindings/sys/sysFunctions.h"
#include "network/http/downloadQueue.h"

// Lists of files, downloaded one after another.

namespace engine {

static void downloadByQueue(const RequiredTextList& urls, PyObject* fileDone, PyObject* queueEnded,
                            PyObject* fileFailed, PyObject* progress, const std::string& folder, TextList names,
                            const TextList& headers, const OptionalText& address, Opt<int64_t, -1> maxSpeed) {
    names.texts.resize(urls.texts.size());
    std::vector<network::FileOrder> files;
    for (size_t i = 0; i < urls.texts.size(); ++i) {
        files.push_back(
            {.options = {.url = urls.texts[i], .headers = headers.texts, .fallbackAddress = address.value_or("")},
             .folder = folder,
             .name = names.texts[i],
             .maxSpeed = maxSpeed});
    }
    StartDownloadQueue(std::move(files), {ScriptCallback::keeping(fileDone), ScriptCallback::keeping(queueEnded),
                                          ScriptCallback::keeping(fileFailed), ScriptCallback::keeping(progress)});
}

/// The flag and the five texts are for the notifications of hand devices.
static void downloadInBackground(const RequiredTextList& urls, PyObject* fileDone, PyObject* queueEnded,
                                 PyObject* fileFailed, PyObject* progress, const std::string& folder, bool, const char*,
                                 const char*, const char*, const char*, const char*, const TextList& names,
                                 const OptionalText& address) {
    downloadByQueue(urls, fileDone, queueEnded, fileFailed, progress, folder, names, {}, address, {});
}

static constexpr ScriptMethod downloadMethods[] = {
    function<downloadByQueue>("DownLoadByQueue(urls, fileDone, queueEnded, fileFailed, progress, folder)",
                              "fileNameList", "headerList", "ip", "maxSpeed"),
    function<downloadInBackground>("DownLoadByQueueBackground(urls, fileDone, queueEnded, fileFailed, progress, "
                                   "folder, flag, text1, text2, text3, text4, text5)",
                                   "fileNameList", "ip"),
};

std::span<const ScriptMethod> downloadFunctions() {
    return downloadMethods;
}

}  // namespace engine

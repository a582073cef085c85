#include "network/http/downloadQueue.h"

#include "network/Errand.h"
#include "network/http/FileTransfer.h"
#include "network/http/WorkerQueue.h"

namespace engine {

using namespace network;
using Callbacks = DownloadQueueCallbacks;

static void reportFile(const FileTransfer::Result& result, const Callbacks& callbacks) {
    result.writeToLog();
    if (result.succeeded) {
        callbacks.fileDone.call("(s)", result.name.c_str());
    } else {
        callbacks.fileFailed.call("(ssl)", result.name.c_str(), result.error.c_str(), result.status);
    }
}

static void downloadFiles(const std::vector<FileOrder>& files, const Errand<Callbacks>& errand) {
    size_t finished = 0;
    const FileTransfer::Watcher watcher{
        .isCancelled = [&] { return errand.isOver(); },
        .progress =
            [&](int64_t total, int64_t received) {
                const double ofFile = static_cast<double>(received) / total;
                const double share = (finished + (ofFile < 0.001 ? 0 : ofFile)) / files.size();
                errand.tell([share](const Callbacks& callbacks) { callbacks.progress.call("(f)", share); });
            },
    };
    for (; finished < files.size(); ++finished) {
        const FileTransfer::Result result = FileTransfer::download(files[finished], FileTransfer::Start::ANEW, watcher);
        errand.tell([result](const Callbacks& callbacks) { reportFile(result, callbacks); });
        if (!result.succeeded) break;
    }
    errand.finish([](const Callbacks& callbacks) { callbacks.queueEnded.call("()"); });
}

void StartDownloadQueue(std::vector<FileOrder> files, Callbacks callbacks) {
    static WorkerQueue queues;
    const std::string certificates = gameCertificates();
    for (FileOrder& file : files) file.options.moreCertificates = certificates;
    queues.enqueue([files = std::move(files), errand = Errands<Callbacks>::ofScripts().start(std::move(callbacks))] {
        downloadFiles(files, errand);
    });
}

}  // namespace engine

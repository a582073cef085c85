#include "network/http/Downloader.h"

#include "base/AsyncTaskPool.h"
#include "base/log.h"
#include "network/Errand.h"
#include "network/http/FileTransfer.h"

namespace engine {

using network::FileTransfer;
using Owner = RefPtr<Downloader>;

void Downloader::setCallbacks(ScriptCallback success, ScriptCallback failure, ScriptCallback progress) {
    _success = std::move(success);
    _failure = std::move(failure);
    _progress = std::move(progress);
}

bool Downloader::setMaxDownloadSpeed(int64_t bytesPerSecond) {
    if (bytesPerSecond <= 0 || !_control->running) return false;
    _control->newMaxSpeed = bytesPerSecond;
    return true;
}

void Downloader::performDownload(network::FileOrder order) {
    order.options.moreCertificates = network::gameCertificates();
    const Errand<Owner> errand = Errands<Owner>::ofScripts().start(this);
    const FileTransfer::Watcher watcher{
        .isCancelled = [errand] { return errand.isOver(); },
        .progress =
            [errand](int64_t total, int64_t received) {
                errand.tell([=](const Owner& owner) { owner->_progress.call("(ll)", total, received); });
            },
        .newMaxSpeed = [control = _control] { return control->newMaxSpeed.load(); },
    };
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::NETWORK, [order, errand, watcher, control = _control] {
            control->newMaxSpeed = 0;
            control->running = true;
            const FileTransfer::Result result =
                FileTransfer::download(order, FileTransfer::Start::WHERE_IT_STOPPED, watcher);
            control->running = false;
            errand.finish([result](const Owner& owner) {
                result.writeToLog();
                if (result.succeeded) {
                    owner->_success.call("(s)", result.name.c_str());
                } else {
                    const std::string name = result.name + FileTransfer::temporaryEnding;
                    owner->_failure.call("(ssl)", name.c_str(), result.error.c_str(), result.status);
                }
                log("Downloader::afterAsyncLoad!");
            });
        });
}

}  // namespace engine

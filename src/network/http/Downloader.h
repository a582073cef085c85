#pragma once

#include <atomic>
#include <memory>

#include "base/Ref.h"
#include "network/http/FileOrder.h"
#include "script/ScriptCallback.h"

namespace engine {

/// Downloads single files for a script, going on where an earlier attempt stopped. The downloads of all downloaders
/// take turns on the task pool; each keeps its downloader alive, and ends with the scripts.
class Downloader : public Ref {
public:
    /// They get (name), (temporary name, error text, status) and (total bytes, received bytes).
    void setCallbacks(ScriptCallback success, ScriptCallback failure, ScriptCallback progress);
    void performDownload(network::FileOrder order);
    /// For the transfer that runs; false when there is none, or for less than 1 byte a second.
    bool setMaxDownloadSpeed(int64_t bytesPerSecond);

private:
    /// Shared with the worker.
    struct Control {
        std::atomic<bool> running = false;
        std::atomic<int64_t> newMaxSpeed = 0;
    };

    ScriptCallback _success, _failure, _progress;
    const std::shared_ptr<Control> _control = std::make_shared<Control>();
};

}  // namespace engine

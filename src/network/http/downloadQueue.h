#pragma once

#include <vector>

#include "network/http/FileOrder.h"
#include "script/ScriptCallback.h"

namespace engine {

struct DownloadQueueCallbacks {
    ScriptCallback fileDone;    ///< (name)
    ScriptCallback queueEnded;  ///< (), also after a failure
    ScriptCallback fileFailed;  ///< (name, error text, status)
    ScriptCallback progress;    ///< (share of the whole queue, 0 to 1)
};

/// Downloads the files one after another, up to the first that fails. It waits for the queues started before, and ends
/// with the scripts.
void StartDownloadQueue(std::vector<network::FileOrder> files, DownloadQueueCallbacks callbacks);

}  // namespace engine

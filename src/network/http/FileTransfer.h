#pragma once

#include <chrono>
#include <cstdio>
#include <memory>
#include <optional>

#include "network/http/FileOrder.h"
#include "network/http/Transfer.h"

namespace engine::network {

/// Downloads one file, on a worker thread, into "NAME.tmp"; the file gets its name when it is whole.
class FileTransfer {
public:
    /// Called on the worker thread.
    struct Watcher {
        std::function<bool()> isCancelled;
        /// Twice a second at most, and not while the size is unknown. Both counts include what was there before.
        std::function<void(int64_t total, int64_t received)> progress;
        /// The limit to change to, once it is above 0.
        std::function<int64_t()> newMaxSpeed = {};
    };
    struct Result {
        bool succeeded = false;
        /// Without the folder; after a failure the name it was meant to get.
        std::string name;
        std::string error;
        long status = -1;
        CURLcode code = CURLE_OK;
        int64_t resumedAt = 0;
        bool rangeWasRefused = false;
        /// The path of a useless temporary file that couldn't be deleted.
        std::string undeleted;

        /// Main thread.
        void writeToLog() const;
    };
    enum class Start { ANEW, WHERE_IT_STOPPED };

    static constexpr const char* temporaryEnding = ".tmp";
    static Result download(const FileOrder& order, Start start, const Watcher& watcher);

    /// The file name in these response headers, without any folders; empty when there is no usable one.
    static std::string nameInHeaders(std::string_view headers);

private:
    FileTransfer(const FileOrder& order, const Watcher& watcher);

    Result run(Start start);
    CURLcode fetchFrom(int64_t offset);
    bool write(std::string_view piece);
    bool openFile();
    bool goOn();
    void limitSpeed(int64_t bytesPerSecond);
    void reportProgress();
    void keep(Result& result);

    const FileOrder& _order;
    const Watcher& _watcher;
    const std::string _folder;
    const std::string _name;
    const std::string _temporaryPath;
    Transfer _transfer;
    std::unique_ptr<FILE, int (*)(FILE*)> _file{nullptr, std::fclose};
    int64_t _offset = 0;
    int64_t _maxSpeed = 0;
    std::optional<std::chrono::steady_clock::time_point> _lastReport;
};

}  // namespace engine::network

#include "audio/banks/ScriptNotices.h"

#include <algorithm>
#include <utility>

#include "base/Scheduler.h"

// A callback's end may run any script, which may come back here: each is taken off the list before it is freed.

namespace engine::wwise {

ScriptNotices& ScriptNotices::getInstance() {
    // It stays: what it may still hold when the process ends can't be freed without the interpreter.
    static ScriptNotices& notices = *new ScriptNotices;
    return notices;
}

ScriptNotices::Notice ScriptNotices::add(PyObject* callback, PyObject* extra) {
    return _waiting.emplace_back(std::make_shared<WWISE_CB_STRUCT>(callback, extra));
}

void ScriptNotices::send(const Notice& notice, uint32_t subject, uint32_t outcome) {
    Scheduler::getMain()->performFunctionInMainThread([this, notice, subject, outcome] {
        const auto record = notice.lock();
        drop(notice);
        if (record) record->call(subject, outcome);
    });
}

void ScriptNotices::drop(const Notice& notice) {
    if (const auto record = notice.lock()) std::erase(_waiting, record);
}

void ScriptNotices::dropOfPosting(PlayingId playing) {
    const auto found = std::ranges::find(_waiting, playing, &WWISE_CB_STRUCT::playingId);
    if (playing != 0 && found != _waiting.end()) drop(*found);
}

void ScriptNotices::clear() {
    const auto gone = std::exchange(_waiting, {});
}

}  // namespace engine::wwise

#pragma once

#include <utility>

#include "base/Ref.h"
#include "script/ScriptCallback.h"

namespace engine {

/// Hand devices play movies with it. Here each counts as played at once, so that a game which waits for the end goes
/// on.
class VideoManager : public Ref {
public:
    void setCallback(ScriptCallback started, ScriptCallback finished) {
        _started = std::move(started);
        _finished = std::move(finished);
    }
    void playMovie() {
        _started.call("()");
        _finished.call("(i)", 0);
    }

private:
    ScriptCallback _started;
    ScriptCallback _finished;
};

}  // namespace engine

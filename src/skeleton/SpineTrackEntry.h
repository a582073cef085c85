#pragma once

#include <memory>

#include "base/Ref.h"
#include "skeleton/runtime/AnimationState.h"

namespace engine::spine {

/// How a script holds an entry of a track. It doesn't keep the entry there.
class SpineTrackEntry : public Ref {
public:
    static SpineTrackEntry* create(const std::shared_ptr<TrackEntry>& entry) {
        auto* handle = new SpineTrackEntry;
        handle->_entry = entry;
        handle->autorelease();
        return handle;
    }

    /// Null once the entry has gone, and for an animation that wasn't found.
    TrackEntry* getTrackEntry() const { return _entry.lock().get(); }

private:
    std::weak_ptr<TrackEntry> _entry;
};

}  // namespace engine::spine

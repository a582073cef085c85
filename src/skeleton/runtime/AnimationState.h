#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "skeleton/runtime/SkeletonData.h"

namespace engine::spine {

class Skeleton;

/// One animation that plays on a track, or waits there for its turn.
struct TrackEntry {
    const AnimationData* animation = nullptr;
    bool loop = false;
    double delay = 0;  // From the start of the entry before it to its own.
    double time = 0;   // Since its start; it goes on counting from round to round.
    double reportedUntil = -1;

    // While it fades in over the entry before it.
    std::shared_ptr<TrackEntry> fadingOut;
    float mixTime = 0;
    float mixDuration = 0;

    /// Whatever the owner of the tracks keeps for this entry.
    RefPtr<Ref> listeners;
};

/// Something that has happened on a track.
struct TrackReport {
    enum Kind { START, END, COMPLETE, EVENT, kindCount };

    Kind kind;
    int track;
    const TrackEntry& entry;
    int loopCount = 0;                 // For COMPLETE.
    const EventData* event = nullptr;  // For EVENT.
};

/// The tracks of one skeleton: what plays, what waits, and how one animation fades into the next.
class AnimationState {
public:
    static constexpr int maxTracks = 256;
    /// The current entry first, then those that wait.
    using Track = std::vector<std::shared_ptr<TrackEntry>>;

    /// Hears of everything; it must leave the tracks alone.
    std::function<void(const TrackReport&)> listener;

    void setMix(const AnimationData& from, const AnimationData& to, float duration);
    /// Drops what waits on the track. Null for a track that can't exist.
    std::shared_ptr<TrackEntry> setAnimation(int track, const AnimationData& animation, bool loop);
    /// A delay of 0 or less counts from where the entry before it begins to fade out.
    std::shared_ptr<TrackEntry> addAnimation(int track, const AnimationData& animation, bool loop, float delay);
    /// Up to the highest one that was ever used.
    const std::vector<Track>& getTracks() const { return _tracks; }

    /// Advances all tracks and poses the skeleton. Backwards nothing is reported, and no entry comes or goes.
    void step(Skeleton& skeleton, float seconds);

private:
    float getMix(const TrackEntry& from, const AnimationData& to) const;
    /// Null for a track that can't exist.
    Track* useTrack(int index);
    /// The second entry of the track becomes its first.
    void takeOver(int index);
    void changeEntries(int index, float seconds);
    void reportProgress(int index, TrackEntry& entry);
    void reportEvents(int index, const TrackEntry& entry, double after, double until);
    void report(const TrackReport& what) const;

    std::vector<Track> _tracks;
    std::map<std::pair<const AnimationData*, const AnimationData*>, float> _mixes;
};

}  // namespace engine::spine

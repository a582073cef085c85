#include "skeleton/runtime/AnimationState.h"

#include <algorithm>
#include <climits>
#include <cmath>

namespace engine::spine {

void AnimationState::setMix(const AnimationData& from, const AnimationData& to, float duration) {
    _mixes[{&from, &to}] = duration;
}

float AnimationState::getMix(const TrackEntry& from, const AnimationData& to) const {
    const auto found = _mixes.find({from.animation, &to});
    return found == _mixes.end() ? 0 : found->second;
}

void AnimationState::report(const TrackReport& what) const {
    if (listener) listener(what);
}

// --- Entries come and go ---

AnimationState::Track* AnimationState::useTrack(int index) {
    if (index < 0 || index >= maxTracks) return nullptr;
    if (index >= std::ssize(_tracks)) _tracks.resize(index + 1);
    return &_tracks[index];
}

std::shared_ptr<TrackEntry> AnimationState::setAnimation(int index, const AnimationData& animation, bool loop) {
    Track* track = useTrack(index);
    if (!track) return nullptr;
    if (track->size() > 1) track->resize(1);
    const std::shared_ptr<TrackEntry> entry = addAnimation(index, animation, loop, 0);
    if (track->size() > 1) takeOver(index);
    return entry;
}

std::shared_ptr<TrackEntry> AnimationState::addAnimation(int index, const AnimationData& animation, bool loop,
                                                         float delay) {
    Track* track = useTrack(index);
    if (!track) return nullptr;
    const auto entry = std::make_shared<TrackEntry>();
    entry->animation = &animation;
    entry->loop = loop;
    entry->delay = delay;
    if (delay <= 0 && !track->empty()) {
        entry->delay += track->back()->animation->duration - getMix(*track->back(), animation);
    }
    track->push_back(entry);
    if (track->size() == 1) report({TrackReport::START, index, *entry});
    return entry;
}

void AnimationState::takeOver(int index) {
    Track& track = _tracks[index];
    const std::shared_ptr<TrackEntry> old = track.front();
    report({TrackReport::END, index, *old});
    track.erase(track.begin());
    old->fadingOut = nullptr;
    TrackEntry& entry = *track.front();
    entry.mixDuration = getMix(*old, *entry.animation);
    if (entry.mixDuration > 0) entry.fadingOut = old;
    report({TrackReport::START, index, entry});
}

void AnimationState::changeEntries(int index, float seconds) {
    Track& track = _tracks[index];
    const TrackEntry& current = *track.front();
    if (track.size() > 1) {
        const double overdue = current.time - track[1]->delay;
        if (!(overdue >= 0)) return;
        // The rest of the last step belongs to the new entry, unless that was added long after it was due.
        if (overdue < seconds) track[1]->time = overdue;
        takeOver(index);
    } else if (!current.loop && current.reportedUntil >= current.animation->duration) {
        report({TrackReport::END, index, current});
        track.clear();
    }
}

// --- A step ---

static bool goesRound(const TrackEntry& entry) {
    return entry.loop && entry.animation->duration > 0;
}

static void advance(TrackEntry& entry, float seconds) {
    const double duration = entry.animation->duration;
    if (seconds >= 0) {
        entry.time += seconds;
    } else if (goesRound(entry)) {
        entry.time += seconds;
        if (entry.time < 0) entry.time = std::fmod(entry.time, duration) + duration;
    } else {
        entry.time = std::max(std::min(entry.time, duration) + seconds, 0.0);
    }
}

static void pose(Skeleton& skeleton, const TrackEntry& entry, float weight) {
    const auto time =
        static_cast<float>(goesRound(entry) ? std::fmod(entry.time, entry.animation->duration) : entry.time);
    for (const Timeline& timeline : entry.animation->timelines) timeline.apply(skeleton, time, weight);
}

static void play(Skeleton& skeleton, TrackEntry& entry, float seconds) {
    advance(entry, seconds);
    if (!entry.fadingOut) return pose(skeleton, entry, 1);
    advance(*entry.fadingOut, seconds);
    pose(skeleton, *entry.fadingOut, 1);
    entry.mixTime += std::fabs(seconds);
    pose(skeleton, entry, std::min(entry.mixTime / entry.mixDuration, 1.0f));
    if (entry.mixTime >= entry.mixDuration) entry.fadingOut = nullptr;
}

void AnimationState::reportEvents(int index, const TrackEntry& entry, double after, double until) {
    for (const EventData& event : entry.animation->events) {
        if (event.time > after && event.time <= until) report({TrackReport::EVENT, index, entry, 0, &event});
    }
}

void AnimationState::reportProgress(int index, TrackEntry& entry) {
    const double duration = entry.animation->duration, from = entry.reportedUntil, to = entry.time;
    if (!goesRound(entry)) {
        reportEvents(index, entry, from, to);
        if (from < duration && to >= duration) report({TrackReport::COMPLETE, index, entry, 1});
        return;
    }
    const double roundsBefore = std::floor(std::max(from, 0.0) / duration), rounds = std::floor(to / duration);
    const double after = from - roundsBefore * duration, until = to - rounds * duration;
    if (rounds == roundsBefore) return reportEvents(index, entry, after, until);
    // However many rounds a step has passed, it tells of the end of one and the beginning of another.
    reportEvents(index, entry, after, duration);
    reportEvents(index, entry, -1, until);
    report({TrackReport::COMPLETE, index, entry, static_cast<int>(std::min<double>(rounds, INT_MAX))});
}

void AnimationState::step(Skeleton& skeleton, float seconds) {
    if (!std::isfinite(seconds)) return;
    const bool forwards = seconds >= 0;
    for (int index = 0; index < std::ssize(_tracks); ++index) {
        const Track& track = _tracks[index];
        if (forwards && !track.empty()) changeEntries(index, seconds);
        if (track.empty()) continue;
        TrackEntry& entry = *track.front();
        play(skeleton, entry, seconds);
        if (forwards) reportProgress(index, entry);
        entry.reportedUntil = entry.time;
    }
}

}  // namespace engine::spine

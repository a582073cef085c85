#include "actions/Sequence.h"

#include <algorithm>

namespace engine {

Sequence* Sequence::create(const std::vector<FiniteTimeAction*>& actions) {
    if (actions.empty() || std::find(actions.begin(), actions.end(), nullptr) != actions.end()) return nullptr;
    return makeAction<Sequence>(actions);
}

Sequence::Sequence(const std::vector<FiniteTimeAction*>& actions) : _parts(actions.begin(), actions.end()) {
    float duration = 0;
    for (const FiniteTimeAction* action : actions) duration += action->getDuration();
    setDurationAboveZero(duration);
    float end = 0;
    for (const FiniteTimeAction* action : actions) {
        end += action->getDuration();
        _ends.push_back(end / _duration);
    }
}

Sequence* Sequence::clone() const {
    return create(madeFrom(_parts, [](auto& action) { return action.clone(); }));
}

Sequence* Sequence::reverse() const {
    std::vector<FiniteTimeAction*> reversed = madeFrom(_parts, [](auto& action) { return action.reverse(); });
    std::reverse(reversed.begin(), reversed.end());
    return create(reversed);
}

void Sequence::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _running = -1;
}

void Sequence::stop() {
    if (_running >= 0) _parts[_running].stop();
    ActionInterval::stop();
}

int Sequence::indexAt(float time) const {
    const auto next = std::upper_bound(_ends.begin(), _ends.end() - 1, time);
    return static_cast<int>(next - _ends.begin());
}

float Sequence::timeOf(int index, float time) const {
    const float begin = index > 0 ? _ends[index - 1] : 0;
    const float length = _ends[index] - begin;
    const float own = length > 0 ? (time - begin) / length : 1;
    // What an ease swings beyond 0 and 1 goes to the first and the last action, unless they take next to no time.
    return length > 1e-4f ? own : std::clamp(own, 0.0f, 1.0f);
}

void Sequence::update(float time) {
    const int now = indexAt(time);
    if (now < _running) {
        // Time runs backwards, as in a ReverseTime.
        _parts[_running].update(0);
        _parts[_running].stop();
    }
    for (int passed = std::max(_running, 0); passed < now; ++passed) {
        ActionPart<>& part = _parts[passed];
        const bool hasRun = passed == _running && part->isDone();
        if (passed != _running) part.startWithTarget(_target);
        _running = passed;
        if (!hasRun) part.update(1);
        if (_running != passed) return;  // A callback has started the sequence anew.
        part.stop();
    }
    ActionPart<>& part = _parts[now];
    if (now != _running) {
        part.startWithTarget(_target);
    } else if (part->isDone()) {
        return;  // An instant action runs once.
    }
    _running = now;
    part.update(timeOf(now, time));
}

}  // namespace engine

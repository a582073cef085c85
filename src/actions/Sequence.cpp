#include "actions/Sequence.h"

#include <algorithm>

namespace engine {

Sequence* Sequence::create(const std::vector<FiniteTimeAction*>& actions) {
    if (actions.empty() || std::find(actions.begin(), actions.end(), nullptr) != actions.end()) return nullptr;
    Actions kept;
    for (FiniteTimeAction* action : actions) kept.pushBack(action);
    return makeAction<Sequence>(std::move(kept));
}

Sequence::Sequence(Actions actions) : _actions(std::move(actions)) {
    float duration = 0;
    for (const FiniteTimeAction* action : _actions) duration += action->getDuration();
    setDurationAboveZero(duration);
    float end = 0;
    for (const FiniteTimeAction* action : _actions) {
        end += action->getDuration();
        _ends.push_back(end / _duration);
    }
}

Sequence* Sequence::clone() const {
    return create(madeFrom(_actions, [](auto* action) { return action->clone(); }));
}

Sequence* Sequence::reverse() const {
    std::vector<FiniteTimeAction*> reversed = madeFrom(_actions, [](auto* action) { return action->reverse(); });
    std::reverse(reversed.begin(), reversed.end());
    return create(reversed);
}

void Sequence::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _running = -1;
}

void Sequence::stop() {
    if (_running >= 0) _actions.at(_running)->stop();
    ActionInterval::stop();
}

int Sequence::indexAt(float time) const {
    const auto next = std::upper_bound(_ends.begin(), _ends.end() - 1, time);
    return static_cast<int>(next - _ends.begin());
}

float Sequence::timeOf(int index, float time) const {
    const float begin = index > 0 ? _ends[index - 1] : 0;
    const float length = _ends[index] - begin;
    return time >= 1 || length <= 0 ? 1 : std::clamp((time - begin) / length, 0.0f, 1.0f);
}

void Sequence::update(float time) {
    const int now = indexAt(time);
    if (now < _running) {
        // Time runs backwards, as in a ReverseTime.
        FiniteTimeAction* after = _actions.at(_running);
        after->update(0);
        after->stop();
    }
    for (int passed = std::max(_running, 0); passed < now; ++passed) {
        FiniteTimeAction* action = _actions.at(passed);
        const bool hasRun = passed == _running && action->isDone();
        if (passed != _running) action->startWithTarget(_target);
        if (!hasRun) action->update(1);
        action->stop();
    }
    FiniteTimeAction* action = _actions.at(now);
    if (now != _running) {
        action->startWithTarget(_target);
    } else if (action->isDone()) {
        return;  // An instant action runs once.
    }
    _running = now;
    action->update(timeOf(now, time));
}

}  // namespace engine

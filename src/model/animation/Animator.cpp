#include "model/animation/Animator.h"

#include <algorithm>
#include <cmath>

#include "model/animation/Skeleton3D.h"

namespace engine {

void Animator::findNodesAnew() {
    const NodeDatas& nodes = _skeleton.getNodeDatas();
    if (_animation) _nodes = _animation->findNodes(nodes);
    for (PlayedLayer& layer : _layers) layer.nodes = layer.animation->findNodes(nodes, layer.root);
    _fadeFrom.clear();
    _poseDue = _animation || !_layers.empty();
}

// --- The main animation ---

void Animator::play(Animation3D* animation, Animation3D::Range range, bool loop, float firstTime, float transTime) {
    if (transTime > 0) {
        updatePose();
        _fadeFrom = _skeleton.getPose();
    } else {
        _fadeFrom.clear();
    }
    _fadeDuration = transTime;
    _fadeElapsed = _sincePose = 0;
    // An action that still runs shows its layer again with its next step.
    std::erase_if(_layers, [](const PlayedLayer& layer) { return layer.ended || layer.owner != Layer::SELF; });

    _animation = animation;
    _nodes = animation->findNodes(_skeleton.getNodeDatas());
    _range = range;
    _time = firstTime > range.start ? std::min(firstTime, range.end) : range.start;
    _speed = 1;
    _loop = loop;
    _playing = _poseDue = true;
    _paused = _advanced = false;
}

void Animator::stop() {
    _playing = _paused = false;
    for (PlayedLayer& layer : _layers) layer.ended |= layer.owner == Layer::SELF;
}

void Animator::setSpeed(float speed) {
    if (!std::isfinite(speed)) return;
    _speed = speed;
    // Turned round before its first step, it has its whole way before it.
    if (speed < 0 && _playing && !_advanced && _time == _range.start) {
        _time = _range.end;
        _poseDue = true;
    }
}

Animator::Event Animator::advanceMain(float dt) {
    _advanced = true;
    _fadeElapsed += dt;
    if (_fadeElapsed >= _fadeDuration) _fadeFrom.clear();

    _time += dt * _speed;
    if (_speed < 0 ? _time > _range.start : _time < _range.end) return Event::NONE;
    if (!_loop || !(_range.length() > 0) || !std::isfinite(_time)) {
        _time = _speed < 0 ? _range.start : _range.end;
        // A transition that is longer than the animation is seen to its end.
        if (_loop || !_fadeFrom.empty()) return Event::NONE;
        _playing = false;
        return Event::ENDED;
    }
    if (dt * _speed == 0) return Event::NONE;
    _time = (_speed < 0 ? _range.end : _range.start) + std::fmod(_time - _range.start, _range.length());
    return Event::WRAPPED;
}

// --- Layers ---

void Animator::showLayer(const Layer& layer) {
    _poseDue = true;
    auto played = std::ranges::find(_layers, layer.owner, &Layer::owner);
    if (layer.owner == Layer::SELF || played == _layers.end()) {
        // It takes the place of what has played on the same bones.
        std::erase_if(_layers, [&](const PlayedLayer& old) {
            const bool covered = old.root == layer.root || (old.ended && layer.root.empty());
            return covered && (old.ended || (old.owner == Layer::SELF && layer.owner == Layer::SELF));
        });
        _layers.push_back({layer, layer.animation->findNodes(_skeleton.getNodeDatas(), layer.root)});
        played = _layers.end() - 1;
    }
    played->time = layer.time;
    played->weight = std::min(std::abs(layer.weight), 1.0f);
    played->ended = false;
    played->idleFrames = 0;
}

void Animator::endLayer(int owner) {
    const auto played = std::ranges::find(_layers, owner, &Layer::owner);
    if (played == _layers.end()) return;
    played->ended = true;
    dropEndedLayers();
}

/// Without a main animation there is nothing to go back to, and their last pose stays.
void Animator::dropEndedLayers() {
    if (_animation) _poseDue |= std::erase_if(_layers, [](const PlayedLayer& layer) { return layer.ended; }) > 0;
}

bool Animator::advanceLayers(float dt) {
    // An action that is taken from its node doesn't say so.
    constexpr int framesUntilGone = 2;
    bool anyEnded = false;
    for (PlayedLayer& layer : _layers) {
        if (layer.ended) continue;
        if (layer.owner == Layer::SELF) {
            layer.time += dt;
            layer.ended = layer.time >= layer.animation->getDuration();
        } else {
            layer.ended = ++layer.idleFrames > framesUntilGone;
        }
        anyEnded |= layer.ended;
    }
    if (anyEnded) dropEndedLayers();
    return anyEnded;
}

// --- Time and pose ---

bool Animator::isActive() const {
    return _playing || !std::ranges::all_of(_layers, &PlayedLayer::ended);
}

Animator::Event Animator::advance(float dt) {
    if (_paused || !isActive()) return Event::NONE;
    const Event event = _playing ? advanceMain(dt) : Event::NONE;
    const bool layerEnded = advanceLayers(dt);
    _sincePose += dt;
    // A last pose is shown in any case.
    if (_sincePose >= _poseInterval || event == Event::ENDED || layerEnded) {
        _sincePose = 0;
        _poseDue = true;
    }
    return event;
}

void Animator::updatePose() {
    if (!_poseDue) return;
    _poseDue = false;
    const std::span<NodePose> pose = _skeleton.resetPose();
    if (_animation) _animation->apply(_time, 1, _nodes, pose);
    for (const PlayedLayer& layer : _layers) layer.animation->apply(layer.time, layer.weight, layer.nodes, pose);
    for (size_t i = 0; i < _fadeFrom.size(); ++i) pose[i].mix(_fadeFrom[i], 1 - _fadeElapsed / _fadeDuration);
}

}  // namespace engine

#pragma once

#include "actions/FiniteTimeAction.h"
#include "math/Vec2.h"
#include "scene/Node.h"

namespace engine {

/// Does its whole work in its first step. It may have no target by then: a sequence that shares it has stopped it.
class ActionInstant : public FiniteTimeAction {
public:
    void step(float) override { update(1); }
};

class Hide;

class Show : public ActionInstant {
public:
    static Show* create() { return makeAction<Show>(); }
    Show* clone() const override { return create(); }
    FiniteTimeAction* reverse() const override;
    void update(float) override {
        if (_target) _target->setVisible(true);
    }
};

class Hide : public ActionInstant {
public:
    static Hide* create() { return makeAction<Hide>(); }
    Hide* clone() const override { return create(); }
    FiniteTimeAction* reverse() const override { return Show::create(); }
    void update(float) override {
        if (_target) _target->setVisible(false);
    }
};

inline FiniteTimeAction* Show::reverse() const {
    return Hide::create();
}

class ToggleVisibility : public ActionInstant {
public:
    static ToggleVisibility* create() { return makeAction<ToggleVisibility>(); }
    ToggleVisibility* clone() const override { return create(); }
    ToggleVisibility* reverse() const override { return create(); }
    void update(float) override {
        if (_target) _target->setVisible(!_target->isVisible());
    }
};

/// Takes the node out of its parent.
class RemoveSelf : public ActionInstant {
public:
    static RemoveSelf* create(bool cleanup = true) { return makeAction<RemoveSelf>(cleanup); }
    explicit RemoveSelf(bool cleanup) : _cleanup(cleanup) {}
    RemoveSelf* clone() const override { return create(_cleanup); }
    RemoveSelf* reverse() const override { return create(_cleanup); }
    void update(float) override {
        if (_target) _target->removeFromParentAndCleanup(_cleanup);
    }

private:
    bool _cleanup;
};

class Place : public ActionInstant {
public:
    static Place* create(const Vec2& position) { return makeAction<Place>(position); }
    explicit Place(const Vec2& position) : _position(position) {}
    Place* clone() const override { return create(_position); }
    Place* reverse() const override { return create(_position); }
    void update(float) override {
        if (_target) _target->setPosition(_position);
    }

private:
    Vec2 _position;
};

}  // namespace engine

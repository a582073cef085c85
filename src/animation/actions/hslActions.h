#pragma once

#include <array>

#include "actions/ActionInstant.h"
#include "actions/ActionInterval.h"

// Actions that shift the hue (degrees), saturation and lightness (percent) of a shader sprite, or of a stretchy one's
// picture. On other nodes they do nothing.

namespace engine::extension {

using HSL = std::array<int, 3>;

/// What they have in common.
class HSLChange {
public:
    /// Leave a sprite alone while it shows no picture.
    void setNeedTexture(bool need) { _needTexture = need; }

protected:
    /// Zeros while the shift is off.
    static HSL currentOf(Node* target);
    void apply(Node* target, bool enabled, const HSL& values) const;

    template <typename Action>
    Action* withSameNeed(Action* action) const {
        action->setNeedTexture(_needTexture);
        return action;
    }

private:
    bool _needTexture = false;
};

class ActionHSL : public ActionInstant, public HSLChange {
public:
    static ActionHSL* create(bool enabled, int hue, int saturation, int lightness) {
        return makeAction<ActionHSL>(enabled, HSL{hue, saturation, lightness});
    }
    ActionHSL(bool enabled, const HSL& values) : _values(values), _enabled(enabled) {}

    ActionHSL* clone() const override { return withSameNeed(makeAction<ActionHSL>(_enabled, _values)); }
    ActionHSL* reverse() const override { return clone(); }
    void update(float) override { apply(_target, _enabled, _values); }

private:
    HSL _values;
    bool _enabled;
};

class HSLBy : public ActionInterval, public HSLChange {
public:
    static HSLBy* create(int hue, int saturation, int lightness, float duration) {
        return makeAction<HSLBy>(HSL{hue, saturation, lightness}, duration);
    }
    HSLBy(const HSL& values, float duration);

    HSLBy* clone() const override { return withSameNeed(makeAction<HSLBy>(_values, _duration)); }
    HSLBy* reverse() const override { return create(-_values[0], -_values[1], -_values[2], _duration); }
    void startWithTarget(Node* target) override;
    void update(float time) override;

protected:
    HSL _values;  // As it was made with.
    HSL _start = {};
    HSL _delta = {};
};

class HSLTo : public HSLBy {
public:
    static HSLTo* create(int hue, int saturation, int lightness, float duration) {
        return makeAction<HSLTo>(HSL{hue, saturation, lightness}, duration);
    }
    using HSLBy::HSLBy;

    HSLTo* clone() const override { return withSameNeed(makeAction<HSLTo>(_values, _duration)); }
    HSLTo* reverse() const override { return nullptr; }
    void startWithTarget(Node* target) override;
};

}  // namespace engine::extension

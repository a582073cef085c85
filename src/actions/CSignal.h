#pragma once

#include <vector>

#include "actions/ActionInterval.h"
#include "actions/ActionUpdateProtocol.h"
#include "base/RefPtr.h"

namespace engine {

/// An action that works out one number a frame and hands it to every updater connected to it, so that several
/// properties of a node follow the same curve.
class CSignal : public ActionInterval {
public:
    /// Unlike that of other actions, a duration of 0 stays 0: such a signal ends with its first value.
    explicit CSignal(float duration) { _duration = duration; }

    /// For good. An updater connected twice works twice.
    void connect(ActionUpdateProtocol* updater) { _updaters.emplace_back(updater); }

protected:
    void sendValue(float value);

private:
    std::vector<RefPtr<ActionUpdateProtocol>> _updaters;
};

/// Follows a curve of cubic pieces.
class Cubic : public CSignal {
public:
    /// A piece starts at its time, a part of the whole action's, and is a + b x + c x² + d x³ for the time x since
    /// then.
    struct Key {
        float time, a, b, c, d;
    };

    /// The last key only ends the piece before it. Without keys the value is the time itself.
    Cubic(std::vector<Key> keys, float duration) : CSignal(duration), _keys(std::move(keys)) {}
    void update(float time) override { sendValue(valueAt(time)); }

private:
    float valueAt(float time) const;

    std::vector<Key> _keys;
};

/// Sends 1, once.
class Call : public CSignal {
public:
    Call() : CSignal(0) {}
    void update(float) override { sendValue(1); }
};

}  // namespace engine

#pragma once

#include "actions/Sequence.h"

namespace engine {

/// Runs actions at the same time, for as long as the longest takes.
class Spawn : public ActionInterval {
public:
    /// Null without actions, or when one of them is null.
    static Spawn* create(const std::vector<FiniteTimeAction*>& actions);
    static Spawn* createWithTwoActions(FiniteTimeAction* first, FiniteTimeAction* second) {
        return create({first, second});
    }
    explicit Spawn(const std::vector<FiniteTimeAction*>& actions);

    Spawn* clone() const override;
    Spawn* reverse() const override;
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float time) override;

private:
    std::vector<ActionPart<>> _actions;
    // The same, the shorter ones followed by a pause, so that all of them end together.
    std::vector<ActionPart<>> _timed;
};

}  // namespace engine

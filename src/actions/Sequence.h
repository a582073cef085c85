#pragma once

#include <vector>

#include "actions/ActionInterval.h"
#include "actions/ActionPart.h"

namespace engine {

/// Runs actions one after another. A long frame runs everything that it passes, each to its end.
class Sequence : public ActionInterval {
public:
    /// Null without actions, or when one of them is null.
    static Sequence* create(const std::vector<FiniteTimeAction*>& actions);
    static Sequence* createWithTwoActions(FiniteTimeAction* first, FiniteTimeAction* second) {
        return create({first, second});
    }
    explicit Sequence(const std::vector<FiniteTimeAction*>& actions);

    Sequence* clone() const override;
    Sequence* reverse() const override;
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float time) override;

private:
    /// The action that runs at this time; where one ends and others begin, the last of them.
    int indexAt(float time) const;
    float timeOf(int index, float time) const;

    std::vector<ActionPart<>> _parts;
    std::vector<float> _ends;  // In parts of the whole duration.
    int _running = -1;
};

/// What all parts of a composite have become; empty when one of them has no copy or no reverse.
template <typename Make>
std::vector<FiniteTimeAction*> madeFrom(const std::vector<ActionPart<>>& parts, Make make) {
    std::vector<FiniteTimeAction*> result;
    for (const ActionPart<>& part : parts) {
        FiniteTimeAction* made = make(*part.get());
        if (!made) return {};
        result.push_back(made);
    }
    return result;
}

}  // namespace engine

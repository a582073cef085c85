#pragma once

#include "animation/CAnimSet.h"

namespace engine::extension {

/// A set whose follower parts are children of its parent, so that some pieces of a character can stand behind other
/// characters and some in front. It has no clip, and knows by number only the states that its header names.
class CMultiAnimSet : public CAnimSet {
public:
    static CMultiAnimSet* create();
    /// Without the states' names, the speed and the hold on the first frame.
    CMultiAnimSet* clone() const;

    using Node::setParent;
    /// Adds the set and its followers. With a z of 0 they keep their orders and get no tag.
    void setParent(Node* parent, int z, int tag);
    /// The followers always leave with clean-up.
    void delParent(bool cleanup);

    // What the followers don't find out when they are drawn.
    void _setLocalZOrder(int z) override;
    void updateDisplayedOpacity(uint8_t parentOpacity) override;
    void updateDisplayedColor(const Color3B& parentColor) override;
    void resume() override;
    void pause() override;

protected:
    void placePart(COneAnim& part) override;
    void collectStateNames(const COneAnim&) override {}

private:
    /// Calls the function with each follower's node.
    template <typename Function>
    void forFollowers(Function function);
};

}  // namespace engine::extension

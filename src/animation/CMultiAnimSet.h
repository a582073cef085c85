#pragma once

#include "animation/CAnimSet.h"

namespace engine::extension {

/// A set whose follower parts are children of its parent, so that some pieces of a character can stand behind other
/// characters and some in front. It passes its own changes on to them. It has no clip, and knows by number only the
/// states that its header names.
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

    // Each has the followers combine their value with the set's anew.
    using Node::setPosition;
    void setPosition(float x, float y) override;
    void setLocalZOrder(int z) override;
    void setScaleX(float scale) override;
    void setScaleY(float scale) override;
    void setScale(float scale) override;
    void setScale(float x, float y) override;
    void setSkewX(float angle) override;
    void setSkewY(float angle) override;
    void setVisible(bool visible) override;
    void setRotation(float angle) override;
    void setOpacity(uint8_t opacity) override;
    void setColor(const Color3B& color) override;
    void resume() override;
    void pause() override;

protected:
    void placePart(COneAnim& part) override;
    void collectStateNames(const COneAnim&) override {}

private:
    /// Calls the function with each follower's node and description.
    template <typename Function>
    void forFollowers(Function function);
};

}  // namespace engine::extension

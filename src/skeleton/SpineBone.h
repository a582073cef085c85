#pragma once

#include <string>
#include <vector>

#include "scene/Node.h"

namespace engine::spine {

class SpineAnimationExtend;
struct Bone;

/// A child of a skeleton's node that follows one bone, for other nodes to hang on. It is drawn with each slot of its
/// bone. Once it is taken away from the skeleton it is a plain node.
class SpineBone : public Node {
public:
    SpineBone(SpineAnimationExtend& owner, size_t boneIndex, bool cover);

    /// Empty once it follows none.
    std::string getBoneName() const;
    size_t getBoneIndex() const { return _boneIndex; }
    std::vector<std::string> getAttachedSlots() const;
    /// Is it drawn over the slots of its bone, rather than under them?
    bool isCover() const { return _cover; }
    void setCover(bool cover) { _cover = cover; }

    using Node::getNodeToParentTransform;
    const Mat4& getNodeToParentTransform() const override;
    void onBoneMoved() { markTransformDirty(); }
    void setParent(Node* parent) override;

    /// Does nothing while it follows a bone: the skeleton calls the other when its turn has come.
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void visitAtSlot(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags);

private:
    const Bone& bone() const;

    SpineAnimationExtend* _owner;  // Its parent; null from the moment that it has another, or none.
    size_t _boneIndex;
    bool _cover;
};

}  // namespace engine::spine

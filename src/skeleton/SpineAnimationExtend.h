#pragma once

#include "skeleton/SpineAnimation.h"

namespace engine::extension {
class ShaderSprite;
}

namespace engine::spine {

/// A skeleton whose pictures are sprite frames, so that it shares its sheets with the rest of the game. It can be grey,
/// change its pictures, and carry nodes on its bones.
class SpineAnimationExtend : public SpineAnimation {
public:
    SpineAnimationExtend();

    // These two mean what the slots show now.
    void setGrey(bool grey) override;
    bool isGrey() const override;

    /// Makes the bone's node when it is first asked for; only then does `cover` count. Null for an unknown name.
    SpineBone* getBoneByName(const std::string& name, bool cover) override;
    std::vector<std::string> getBoneNames() const override;
    std::optional<size_t> getBoneIndexByName(const std::string& name) const override;
    /// The node tells when it stops being a child.
    void forgetBoneNode(size_t boneIndex) { _boneNodes[boneIndex] = nullptr; }

    /// In the current skin, then in the default one. Null when there is none, or when it has no picture.
    extension::ShaderSprite* getAttachment(const std::string& slotName, const std::string& name) const;
    /// What can't be found is logged, and nothing changes.
    void replaceAttachment(const std::string& slotName, const std::string& name, const std::string& frameName);

    /// The sprites choose their own programs.
    void setGLProgramState(GLProgramState* state) override { Node::setGLProgramState(state); }
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ~SpineAnimationExtend() override;
    void onPosed() override;

private:
    extension::ShaderSprite* shaderSpriteOf(const Attachment* attachment) const;

    std::vector<SpineBone*> _boneNodes;  // Children, by bone; empty until the first is made.
};

}  // namespace engine::spine

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "math/BlendFunc.h"
#include "scene/Node.h"
#include "skeleton/AttachmentLoader.h"
#include "skeleton/readers/SkeletonReader.h"
#include "skeleton/runtime/Skeleton.h"

namespace engine::spine {

/// A node that shows a skeleton, slot by slot, with the skeleton's origin at the node's position.
class SkeletonRenderer : public Node {
public:
    /// Once, before anything else. False, with the reason in the log, when the files can't be used.
    bool initWithFile(ReadSkeletonData read, const std::string& skeletonFile, const std::string& atlasFile,
                      float scale);

    const SkeletonData& getSkeletonData() const { return *_data; }
    const Skeleton& getSkeleton() const { return *_skeleton; }
    /// The width and height that the file names, in whole points; zeros when it names no width.
    std::pair<int, int> getSkeletonSize() const;
    /// Of all slots, or of those on one bone.
    std::vector<std::string> getSlotNames(const std::string& boneName = {}) const;

    /// False for an unknown name.
    bool setSkin(const std::string& name) { return _skeleton->setSkin(name); }
    /// Until one is set that of the default skin, if there is one.
    std::string getCurrentSkinName() const;
    /// The names of what the slot can show, each with its skin: the current one if that has any, else the default one.
    std::map<std::string, std::string> getPlaceholdersOnSlot(const std::string& slotName) const;

    /// Only kept: each slot blends as its own mode says.
    void setBlendFunc(const BlendFunc& blend) { _blendFunc = blend; }
    const BlendFunc& getBlendFunc() const { return _blendFunc; }
    void setOpacityModifyRGB(bool modify) override { _premultipliedAlpha = modify; }
    bool isOpacityModifyRGB() const override { return _premultipliedAlpha; }

    /// For the attachments and all children too.
    void setGlobalZOrder(float z) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    explicit SkeletonRenderer(std::unique_ptr<AttachmentLoader> loader);
    ~SkeletonRenderer() override;

    void drawSlot(Renderer* renderer, const Mat4& transform, uint32_t flags, const Slot& slot);
    /// Null for null, and for the types of attachment without a picture.
    Sprite* getAttachmentSprite(const Attachment* attachment) const;

    std::unique_ptr<Skeleton> _skeleton;
    std::vector<AttachmentPicture> _pictures;  // By the attachment's index.

private:
    bool readFiles(ReadSkeletonData read, const std::string& skeletonFile, const std::string& atlasFile, float scale);
    void createPictures();
    void applySkeletonScale(float scale);
    /// False while it can't be drawn.
    bool preparePicture(const Attachment& attachment, AttachmentPicture& picture) const;
    Color4B colorOf(const Slot& slot) const;
    BlendFunc blendOf(const Slot& slot) const;

    std::unique_ptr<AttachmentLoader> _loader;
    Atlas _atlas;
    std::unique_ptr<SkeletonData> _data;
    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    bool _premultipliedAlpha = true;
};

}  // namespace engine::spine

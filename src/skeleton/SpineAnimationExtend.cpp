#include "skeleton/SpineAnimationExtend.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "skeleton/FrameAttachmentLoader.h"
#include "skeleton/SpineBone.h"
#include "sprites/effects/ShaderSprite.h"

namespace engine::spine {

using extension::ShaderSprite;

SpineAnimationExtend::SpineAnimationExtend() : SpineAnimation(std::make_unique<FrameAttachmentLoader>()) {}

SpineAnimationExtend::~SpineAnimationExtend() {
    for (SpineBone* node : _boneNodes) {
        if (node) removeChild(node, true);
    }
}

// --- Pictures ---

ShaderSprite* SpineAnimationExtend::shaderSpriteOf(const Attachment* attachment) const {
    return static_cast<ShaderSprite*>(getAttachmentSprite(attachment));
}

void SpineAnimationExtend::setGrey(bool grey) {
    for (const Slot& slot : _skeleton->slots) {
        if (ShaderSprite* sprite = shaderSpriteOf(slot.attachment)) sprite->setGrey(grey);
    }
}

bool SpineAnimationExtend::isGrey() const {
    return std::ranges::all_of(_skeleton->slots, [this](const Slot& slot) {
        const ShaderSprite* sprite = shaderSpriteOf(slot.attachment);
        return !sprite || sprite->isGrey();
    });
}

ShaderSprite* SpineAnimationExtend::getAttachment(const std::string& slotName, const std::string& name) const {
    const std::optional<size_t> slot = indexOfName(getSkeletonData().slots, slotName);
    return slot ? shaderSpriteOf(_skeleton->findAttachment(*slot, name)) : nullptr;
}

void SpineAnimationExtend::replaceAttachment(const std::string& slotName, const std::string& name,
                                             const std::string& frameName) {
    const std::optional<size_t> slot = indexOfName(getSkeletonData().slots, slotName);
    if (!slot) return logError("Spine: slot %s miss !", slotName.c_str());
    const Attachment* attachment = _skeleton->findAttachment(*slot, name);
    if (!attachment) return logError("Spine: slot %s don't have no attachment %s!", slotName.c_str(), name.c_str());
    Sprite* sprite = FrameAttachmentLoader::createSprite(frameName, frameName);
    if (!sprite || !attachment->region) return;
    sprite->setGlobalZOrder(_globalZOrder);
    _pictures[attachment->index] = {sprite, {}};
}

// --- Bones ---

std::vector<std::string> SpineAnimationExtend::getBoneNames() const {
    std::vector<std::string> names;
    for (const BoneData& bone : getSkeletonData().bones) names.push_back(bone.name);
    return names;
}

std::optional<size_t> SpineAnimationExtend::getBoneIndexByName(const std::string& name) const {
    return indexOfName(getSkeletonData().bones, name);
}

SpineBone* SpineAnimationExtend::getBoneByName(const std::string& name, bool cover) {
    const std::optional<size_t> index = getBoneIndexByName(name);
    if (!index) return nullptr;
    _boneNodes.resize(_skeleton->bones.size());
    if (_boneNodes[*index]) return _boneNodes[*index];
    auto* node = autoreleased(new SpineBone(*this, *index, cover));
    _boneNodes[*index] = node;
    addChild(node, static_cast<int>(*index));
    return node;
}

void SpineAnimationExtend::onPosed() {
    for (SpineBone* node : _boneNodes) {
        if (node) node->onBoneMoved();
    }
}

void SpineAnimationExtend::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (_boneNodes.empty()) return SpineAnimation::draw(renderer, transform, flags);
    const auto visitBoneNode = [&](const Slot& slot, bool cover) {
        SpineBone* node = _boneNodes[slot.data->bone];
        if (node && node->isCover() == cover) node->visitAtSlot(renderer, _modelViewTransform, flags);
    };
    for (const size_t index : _skeleton->drawOrder) {
        const Slot& slot = _skeleton->slots[index];
        visitBoneNode(slot, false);
        drawSlot(renderer, transform, flags, slot);
        visitBoneNode(slot, true);
    }
}

}  // namespace engine::spine

#include "skeleton/SkeletonRenderer.h"

#include "base/log.h"
#include "files/FileUtils.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"

namespace engine::spine {

SkeletonRenderer::SkeletonRenderer(std::unique_ptr<AttachmentLoader> loader) : _loader(std::move(loader)) {
    setAnchorPoint({0.5f, 0});
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_TEXTURE_COLOR_NO_MVP));
}

SkeletonRenderer::~SkeletonRenderer() = default;

// --- Loading ---

bool SkeletonRenderer::initWithFile(ReadSkeletonData read, const std::string& skeletonFile,
                                    const std::string& atlasFile, float scale) {
    if (!readFiles(read, skeletonFile, atlasFile, scale)) return false;
    createPictures();
    applySkeletonScale(scale);
    _skeleton = std::make_unique<Skeleton>(*_data);
    return true;
}

bool SkeletonRenderer::readFiles(ReadSkeletonData read, const std::string& skeletonFile, const std::string& atlasFile,
                                 float scale) {
    FileUtils& files = *FileUtils::getInstance();
    if (!files.isFileExist(atlasFile) || !_atlas.read(files.getStringFromFile(atlasFile))) {
        logError("Spine: Can not read the atlas %s", atlasFile.c_str());
        return false;
    }
    if (!_loader->loadPages(_atlas, atlasFile)) return false;
    const Data content = files.getDataFromFile(skeletonFile);
    SkeletonReader reader{_atlas, scale, "Unable to read skeleton file: " + skeletonFile};
    if (!content.isNull()) _data = read(reader, content.text());
    if (!_data) logError("Spine: %s: %s", skeletonFile.c_str(), reader.error.c_str());
    return _data != nullptr;
}

void SkeletonRenderer::createPictures() {
    _pictures.resize(_data->attachments.size());
    for (const Attachment& attachment : _data->attachments) {
        if (attachment.region) _pictures[attachment.index].sprite = _loader->createSprite(attachment);
    }
    const auto lacksPicture = [&](const auto& entry) {
        return entry.second->region && !getAttachmentSprite(entry.second);
    };
    for (Skin& skin : _data->skins) {
        for (auto& [slot, placeholders] : skin.slots) std::erase_if(placeholders, lacksPicture);
    }
}

void SkeletonRenderer::applySkeletonScale(float scale) {
    setContentSize({_data->size.width * scale, _data->size.height * scale});
    // To where the anchor point is.
    for (BoneData& bone : _data->bones) {
        if (!bone.parent) bone.setup.position.x += _contentSize.width / 2;
    }
}

// --- What it is made of ---

std::pair<int, int> SkeletonRenderer::getSkeletonSize() const {
    const auto whole = [](float length) { return static_cast<int>(std::clamp(length, 0.0f, 1e9f)); };
    const int width = whole(_data->size.width);
    return {width, width > 0 ? whole(_data->size.height) : 0};
}

std::vector<std::string> SkeletonRenderer::getSlotNames(const std::string& boneName) const {
    std::vector<std::string> names;
    for (const SlotData& slot : _data->slots) {
        if (boneName.empty() || _data->bones[slot.bone].name == boneName) names.push_back(slot.name);
    }
    return names;
}

std::string SkeletonRenderer::getCurrentSkinName() const {
    const Skin* skin = _skeleton->getSkin() ? _skeleton->getSkin() : _skeleton->getDefaultSkin();
    return skin ? skin->name : "";
}

std::map<std::string, std::string> SkeletonRenderer::getPlaceholdersOnSlot(const std::string& slotName) const {
    std::map<std::string, std::string> skinsByName;
    const std::optional<size_t> slot = indexOfName(_data->slots, slotName);
    for (const Skin* skin : {_skeleton->getSkin(), _skeleton->getDefaultSkin()}) {
        if (!slot || !skin || !skin->slots.contains(*slot) || !skinsByName.empty()) continue;
        for (const auto& [name, attachment] : skin->slots.at(*slot)) skinsByName.emplace(name, skin->name);
    }
    return skinsByName;
}

Sprite* SkeletonRenderer::getAttachmentSprite(const Attachment* attachment) const {
    return attachment ? _pictures[attachment->index].sprite.get() : nullptr;
}

void SkeletonRenderer::setGlobalZOrder(float z) {
    if (_globalZOrder == z) return;
    Node::setGlobalZOrder(z);
    for (const AttachmentPicture& picture : _pictures) {
        if (picture.sprite) picture.sprite->setGlobalZOrder(z);
    }
    for (Node* child : _children) child->setGlobalZOrder(z);
}

// --- Drawing ---

static uint8_t toByte(float value) {
    return value > 0 ? static_cast<uint8_t>(std::min(value, 255.0f)) : 0;
}

Color4B SkeletonRenderer::colorOf(const Slot& slot) const {
    const Tint &own = slot.attachment->color, &ofSlot = slot.color;
    const float alpha = _displayedOpacity * ofSlot[3] * own[3];
    const float strength = _premultipliedAlpha ? alpha / 255 : 1;
    return {toByte(_displayedColor.r * ofSlot[0] * own[0] * strength),
            toByte(_displayedColor.g * ofSlot[1] * own[1] * strength),
            toByte(_displayedColor.b * ofSlot[2] * own[2] * strength), toByte(alpha)};
}

BlendFunc SkeletonRenderer::blendOf(const Slot& slot) const {
    const unsigned source = _premultipliedAlpha ? GL_ONE : GL_SRC_ALPHA;
    switch (slot.data->blend) {
        case SlotData::Blend::ADDITIVE:
            return {source, GL_ONE};
        case SlotData::Blend::MULTIPLY:
            return {GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA};
        case SlotData::Blend::SCREEN:
            return {GL_ONE, GL_ONE_MINUS_SRC_COLOR};
        default:
            return {source, GL_ONE_MINUS_SRC_ALPHA};
    }
}

bool SkeletonRenderer::preparePicture(const Attachment& attachment, AttachmentPicture& picture) const {
    if (!picture.sprite || !picture.sprite->checkAsyncTextureLoaded()) return false;
    const Triangles& triangles = picture.sprite->getPolygonInfo().triangles;
    const bool isMesh = attachment.type == Attachment::Type::MESH;
    const size_t vertices = isMesh ? attachment.geometry->uvs.size() : picture.offsets.size();
    // Every draw takes the mark away: a sprite that has it is new, or a script has changed what it shows.
    const bool fits = !triangles.verticesChanged && static_cast<size_t>(triangles.vertCount) == vertices;
    return fits || _loader->configureAttachment(attachment, picture);
}

void SkeletonRenderer::drawSlot(Renderer* renderer, const Mat4& transform, uint32_t flags, const Slot& slot) {
    if (!slot.attachment) return;
    AttachmentPicture& picture = _pictures[slot.attachment->index];
    if (!preparePicture(*slot.attachment, picture)) return;

    Sprite& sprite = *picture.sprite;
    Triangles& triangles = sprite.getPolygonInfo().triangles;
    const auto place = [&triangles, color = colorOf(slot)](size_t vertex, const Vec2& position) {
        triangles.verts[vertex].position = {position.x, position.y, 0};
        triangles.verts[vertex].color = color;
    };
    if (slot.attachment->type == Attachment::Type::MESH) {
        _skeleton->placeMesh(slot, place);
    } else {
        const BoneTransform& world = _skeleton->bones[slot.data->bone].world;
        for (size_t i = 0; i < picture.offsets.size(); ++i) place(i, world.pointOut(picture.offsets[i]));
    }
    sprite.setBlendFunc(blendOf(slot));
    sprite.setCameraDepthKey(_cameraDepthKey, false);
    triangles.verticesChanged = true;
    sprite.draw(renderer, transform, flags | FLAGS_INSIDE_VIEW);
    triangles.verticesChanged = false;
}

void SkeletonRenderer::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    for (const size_t slot : _skeleton->drawOrder) drawSlot(renderer, transform, flags, _skeleton->slots[slot]);
}

}  // namespace engine::spine

#include "armature/displays/DisplayBuilder.h"

#include "armature/Armature.h"
#include "armature/data/ArmatureDataManager.h"
#include "armature/data/TransformHelp.h"
#include "armature/displays/Skin.h"
#include "particles/ParticleSystemQuad.h"

namespace engine::armature {

static Skin* createSkin(Bone& bone, DecorativeDisplay& entry) {
    const DisplayData& data = *entry.getDisplayData();
    const std::string name = DisplayData::stripExtension(data.displayName);
    Skin* skin = name.empty() ? Skin::create() : Skin::createWithSpriteFrameName(name + ".png");
    if (!skin) return nullptr;
    skin->setBone(&bone);
    DisplayBuilder::initSpriteDisplay(bone, entry, data.displayName, *skin);
    const auto* sprite = dynamic_cast<const SpriteDisplayData*>(&data);
    if (bone.getArmature() && !bone.posesAreOffsets()) {
        skin->setSkinData(*bone.getBoneData());
    } else if (sprite) {
        skin->setSkinData(sprite->skinTransform);
    }
    return skin;
}

void DisplayBuilder::createDisplay(Bone& bone, DecorativeDisplay& entry) {
    const DisplayData& data = *entry.getDisplayData();
    if (data.displayType == DISPLAY_SPRITE) entry.setDisplay(createSkin(bone, entry));
    if (data.displayType == DISPLAY_PARTICLE) entry.setDisplay(ParticleSystemQuad::create(data.displayName));
    if (data.displayType == DISPLAY_ARMATURE) entry.setDisplay(Armature::create(data.displayName, &bone));
}

void DisplayBuilder::addDisplay(Bone& bone, DecorativeDisplay& entry, const DisplayData& data) {
    const auto copy =
        RefPtr<DisplayData>::adopt(data.displayType == DISPLAY_SPRITE ? new SpriteDisplayData : new DisplayData);
    copy->copyFrom(data);
    entry.setDisplayData(copy);
    createDisplay(bone, entry);
}

void DisplayBuilder::initSpriteDisplay(Bone& bone, DecorativeDisplay& entry, const std::string& displayName,
                                       Skin& skin) {
    const TextureData* texture =
        ArmatureDataManager::getInstance()->getTextureData(DisplayData::stripExtension(displayName));
    if (!texture) return;
    skin.setAnchorPoint({texture->pivotX, texture->pivotY});
    if (texture->contours.empty()) return;
    entry.setColliderDetector(RefPtr<ColliderDetector>::adopt(new ColliderDetector(&bone)));
    entry.getColliderDetector()->addContourDataList(texture->contours);
}

static void updateParticleDisplay(const Bone& bone, Node& particles, float dt) {
    BaseData place;
    TransformHelp::matrixToNode(bone.getNodeToArmatureTransform(), place);
    particles.setPosition(place.x, place.y);
    particles.setScale(place.scaleX, place.scaleY);
    particles.update(dt);
}

static void updateContours(const Bone& bone, const Node& node) {
    ColliderDetector* detector = bone.getColliderDetector();
    if (!detector || !bone.getArmature()) return;
    Mat4 transform = bone.getArmature()->getNodeToParentTransform() * node.getNodeToParentTransform();
    transform.translate(node.getAnchorPointInPoints().x, node.getAnchorPointInPoints().y, 0);
    detector->updateTransform(transform);
}

void DisplayBuilder::updateDisplay(Bone& bone, float dt, bool dirty) {
    Node* node = bone.getDisplayRenderNode();
    if (!node) return;
    switch (bone.getDisplayRenderNodeType()) {
        case DISPLAY_SPRITE:
            if (dirty) static_cast<Skin*>(node)->updateArmatureTransform();
            break;
        case DISPLAY_ARMATURE:
            node->sortAllChildren();
            node->update(dt);
            break;
        case DISPLAY_PARTICLE:
            updateParticleDisplay(bone, *node, dt);
            break;
        case DISPLAY_PLAIN_SPRITE:
        case DISPLAY_SHADER_SPRITE:
            if (dirty) static_cast<Sprite*>(node)->updateArmatureTransform(bone.getNodeToArmatureTransform());
            break;
        default:
            node->setAdditionalTransform(&bone.getNodeToArmatureTransform());
    }
    if (dirty) updateContours(bone, *node);
}

}  // namespace engine::armature

#include "armature/displays/DisplayManager.h"

#include <unordered_set>

#include "armature/Armature.h"
#include "armature/displays/DisplayBuilder.h"
#include "armature/displays/Skin.h"
#include "armature/displays/isSpriteContainPoint.h"
#include "base/log.h"
#include "particles/ParticleSystemQuad.h"

namespace engine::armature {

static RefPtr<DecorativeDisplay> newEntry() {
    return RefPtr<DecorativeDisplay>::adopt(new DecorativeDisplay);
}

static RefPtr<DisplayData> newData(DisplayType type) {
    return RefPtr<DisplayData>::adopt(new DisplayData(type));
}

/// Is the target the node, below it, or in a display of one of the bones there?
static bool leadsTo(const Node* node, const Node* target, std::unordered_set<const Bone*>& seen) {
    if (!node) return false;
    if (node == target) return true;
    if (const Bone* bone = Bone::from(node)) {
        if (!seen.insert(bone).second) return false;  // A script may have put it below its own display.
        for (const DecorativeDisplay* entry : bone->getDisplayManager()->getDecorativeDisplayList()) {
            if (leadsTo(entry->getDisplay(), target, seen)) return true;
        }
    }
    return std::ranges::any_of(node->getChildren(), [&](const Node* child) {
        return child->getParent() == node && leadsTo(child, target, seen);
    });
}

static bool leadsTo(const Node* node, const Node* target) {
    std::unordered_set<const Bone*> seen;
    return leadsTo(node, target, seen);
}

bool DisplayManager::closesRing(const Node* node) const {
    if (!leadsTo(node, &_bone) && !(_bone.getArmature() && leadsTo(node, _bone.getArmature()))) return false;
    logError("ERROR: bone %s can't show what it is a part of", _bone.getName().c_str());
    return true;
}

// --- The list ---

void DisplayManager::initDisplayList(const BoneData* data) {
    setCurrentDecorativeDisplay(nullptr);
    _displayIndex = -1;
    for (const DecorativeDisplay* entry : std::exchange(_entries, {})) letGo(entry->getDisplay());
    if (!data) return;
    for (DisplayData* display : data->displays) {
        const auto entry = newEntry();
        entry->setDisplayData(display);
        DisplayBuilder::createDisplay(_bone, *entry);
        _entries.pushBack(entry);
    }
}

DecorativeDisplay* DisplayManager::getDecorativeDisplayByIndex(int index) const {
    return index >= 0 && index < _entries.size() ? _entries.at(index) : nullptr;
}

void DisplayManager::addDisplay(const DisplayData& data, int index) {
    const auto entry = newEntry();
    DisplayBuilder::addDisplay(_bone, *entry, data);
    place(entry, index);
}

void DisplayManager::addDisplay(Node* node, int index) {
    const auto entry = newEntry();
    if (!closesRing(node)) entry->setDisplay(node);
    entry->setDisplayData(adopt(entry->getDisplay(), *entry, index));
    place(entry, index);
}

void DisplayManager::place(DecorativeDisplay* entry, int index) {
    const RefPtr<DecorativeDisplay> replaced = getDecorativeDisplayByIndex(index);
    if (!replaced) return _entries.pushBack(entry);
    _entries.replace(index, entry);
    if (index == _displayIndex) {
        _forceChangeDisplay = false;
        setCurrentDecorativeDisplay(entry);
    }
    letGo(replaced->getDisplay());
}

RefPtr<DisplayData> DisplayManager::adopt(Node* node, DecorativeDisplay& entry, int index) {
    if (auto* skin = dynamic_cast<Skin*>(node)) return adoptSkin(*skin, entry, index);
    if (dynamic_cast<extension::ShaderSprite*>(node)) return newData(DISPLAY_SHADER_SPRITE);
    if (dynamic_cast<Sprite*>(node)) return newData(DISPLAY_PLAIN_SPRITE);
    if (dynamic_cast<ParticleSystemQuad*>(node)) {
        node->removeFromParent();
        node->cleanup();
        node->setParent(_bone.getArmature());
        return newData(DISPLAY_PARTICLE);
    }
    auto* nested = dynamic_cast<Armature*>(node);
    if (!nested) return newData(DISPLAY_NONE);
    nested->setParentBone(&_bone);
    const auto data = newData(DISPLAY_ARMATURE);
    data->displayName = nested->getName();
    return data;
}

RefPtr<DisplayData> DisplayManager::adoptSkin(Skin& skin, DecorativeDisplay& entry, int index) {
    const auto data = RefPtr<SpriteDisplayData>::adopt(new SpriteDisplayData);
    // It lies where the picture lay that it replaces, or else the nearest one before it.
    for (ssize_t i = getDecorativeDisplayByIndex(index) ? index : _entries.size() - 1; i >= 0; --i) {
        const auto* model = dynamic_cast<const SpriteDisplayData*>(_entries.at(i)->getDisplayData());
        if (!model) continue;
        data->skinTransform.copyFrom(model->skinTransform);
        break;
    }
    skin.setBone(&_bone);
    DisplayBuilder::initSpriteDisplay(_bone, entry, skin.getDisplayName(), skin);
    skin.setSkinData(data->skinTransform);
    return data;
}

void DisplayManager::removeDisplay(int index) {
    const RefPtr<DecorativeDisplay> entry = getDecorativeDisplayByIndex(index);
    if (!entry) return;
    _entries.erase(index);
    if (index == _forcedDisplayIndex) _forceChangeDisplay = false;
    for (int* kept : {&_displayIndex, &_forcedDisplayIndex}) {
        if (*kept >= index) *kept = *kept == index ? -1 : *kept - 1;
    }
    if (entry.get() == _current.get()) setCurrentDecorativeDisplay(nullptr);
    letGo(entry->getDisplay());
}

/// Particles have the armature as their parent without being its child.
static bool leansOn(const Node* node, const Node* armature) {
    return armature && node->getParent() == armature && !armature->getChildren().contains(node);
}

void DisplayManager::letGo(Node* node) {
    const auto holdsNode = [&](const DecorativeDisplay* entry) { return entry->getDisplay() == node; };
    if (!node || std::ranges::any_of(_entries, holdsNode)) return;
    if (auto* skin = dynamic_cast<Skin*>(node); skin && skin->getBone() == &_bone) skin->setBone(nullptr);
    if (auto* nested = dynamic_cast<Armature*>(node); nested && nested->getParentBone() == &_bone) {
        nested->setParentBone(nullptr);
    }
    if (leansOn(node, _bone.getArmature())) node->setParent(nullptr);
    node->updateDisplayedColor({255, 255, 255});
    node->updateDisplayedOpacity(255);
}

void DisplayManager::breakRings() {
    for (DecorativeDisplay* entry : _entries) {
        const RefPtr<Node> node = entry->getDisplay();
        if (!closesRing(node)) continue;
        if (entry == _current) setCurrentDecorativeDisplay(nullptr);
        entry->setDisplay(nullptr);
        letGo(node);
    }
}

void DisplayManager::followArmature(const Node* former) {
    if (_bone.getArmature()) breakRings();
    for (const DecorativeDisplay* entry : _entries) {
        Node* node = entry->getDisplay();
        if (!node) continue;
        if (leansOn(node, former)) node->setParent(nullptr);
        if (entry->getDisplayData()->displayType == DISPLAY_PARTICLE && !node->getParent()) {
            node->setParent(_bone.getArmature());
        }
    }
    applyArmatureSettings();
}

// --- The one that is shown ---

void DisplayManager::changeDisplayWithIndex(int index, bool force) {
    if (index >= _entries.size()) index = -1;
    _forceChangeDisplay = force;
    if (force) _forcedDisplayIndex = index;
    if (index == _displayIndex) return;
    const Armature* armature = _bone.getArmature();
    const bool sitsOut = armature && armature->getAnimation()->isPlaying() && !_bone.getTween()->getMovementBoneData();
    if (index >= 0 && sitsOut) return;
    _displayIndex = index;
    setCurrentDecorativeDisplay(getDecorativeDisplayByIndex(index));
}

void DisplayManager::changeDisplayWithName(const std::string& name, bool force) {
    for (int index = 0; index < _entries.size(); ++index) {
        if (_entries.at(index)->getDisplayData()->displayName == name) return changeDisplayWithIndex(index, force);
    }
}

void DisplayManager::setCurrentDecorativeDisplay(DecorativeDisplay* entry) {
    if (_current && _current->getColliderDetector()) _current->getColliderDetector()->setActive(false);
    _current = entry;
    if (entry && entry->getColliderDetector()) entry->getColliderDetector()->setActive(true);

    const RefPtr<Node> node = entry ? entry->getDisplay() : nullptr;
    const RefPtr<Node> former = std::exchange(_renderNode, node);
    _displayType = node ? entry->getDisplayData()->displayType : DISPLAY_NONE;
    _bone.setChildArmature(_displayType == DISPLAY_ARMATURE ? static_cast<Armature*>(node.get()) : nullptr);
    if (node) {
        if (_displayType == DISPLAY_PARTICLE) static_cast<ParticleSystemQuad*>(node.get())->resetSystem();
        _bone.updateColor();
        _bone.setTransformDirty(true);
    }
    applyArmatureSettings();
    if (former) former->removeFromParentAndCleanup(true);
}

void DisplayManager::applyArmatureSettings() {
    Armature* armature = _bone.getArmature();
    if (!armature) return;
    armature->markBoundingBoxDirty();
    if (!_renderNode) return;
    _renderNode->setGlobalZOrder(armature->getGlobalZOrder());
    _renderNode->setPositionZ(armature->getPositionZ());
    _renderNode->setCameraDepthKey(armature->getCameraDepthKey(), false);
    _renderNode->setCameraMask(armature->getCameraMask(), true);
    if (extension::ShaderSprite* sprite = _bone.getShaderDisplay()) armature->applyEffectsToDisplay(*sprite);
}

void DisplayManager::setVisible(bool visible) {
    if (_renderNode) _visible = visible;
}

Vec2 DisplayManager::getAnchorPointInPoints() const {
    if (_displayType == DISPLAY_ARMATURE && _renderNode)
        return static_cast<Armature&>(*_renderNode).getAnchorPointInPoints();
    return _renderNode ? _renderNode->getAnchorPointInPoints() : Vec2();
}

bool DisplayManager::containPoint(const Vec2& point) const {
    if (!_visible || !_renderNode || !_renderNode->isVisible()) return false;
    if (_displayType == DISPLAY_SPRITE) return isSpriteContainPoint(static_cast<Sprite*>(_renderNode.get()), point);
    if (_displayType != DISPLAY_PLAIN_SPRITE && _displayType != DISPLAY_SHADER_SPRITE) return false;
    // Such a sprite doesn't know its bone: the bone's space is its world.
    return isSpriteContainPoint(static_cast<Sprite*>(_renderNode.get()), _bone.convertToNodeSpace(point));
}

}  // namespace engine::armature

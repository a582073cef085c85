#include "armature/displays/DisplayManager.h"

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

// --- Whose the nodes are ---

void DisplayManager::own(Node* node, DisplayType type) {
    if (!node) return;
    // These are placed in the armature's space.
    const bool standsInArmature = type == DISPLAY_PARTICLE || type == DISPLAY_NONE;
    Node* armature = _bone.getArmature();
    node->setParent(standsInArmature && armature ? armature : &_bone);
}

bool DisplayManager::mayOwn(const Node* node) const {
    for (const Node* above = &_bone; above; above = above->getParent()) {
        if (above != node) continue;
        logError("ERROR: bone %s can't show what it is a part of", _bone.getName().c_str());
        return false;
    }
    return true;
}

bool DisplayManager::owns(const Node* node, const Node* armature) const {
    const Node* parent = node ? node->getParent() : nullptr;
    return parent && (parent == &_bone || parent == armature);
}

void DisplayManager::letGo(Node* node) {
    const auto holdsNode = [&](const DecorativeDisplay* entry) { return entry->getDisplay() == node; };
    if (!owns(node, _bone.getArmature()) || std::ranges::any_of(_entries, holdsNode)) return;
    if (auto* skin = dynamic_cast<Skin*>(node)) skin->setBone(nullptr);
    node->setParent(nullptr);
    node->updateDisplayedColor({255, 255, 255});
    node->updateDisplayedOpacity(255);
}

void DisplayManager::removeNode(Node* node) {
    const RefPtr<Node> kept = node;
    bool wasMine = false;
    for (DecorativeDisplay* entry : _entries) {
        if (entry->getDisplay() != node) continue;
        entry->setDisplay(nullptr);
        if (entry == _current) setCurrentDecorativeDisplay(entry);
        wasMine = true;
    }
    if (wasMine) letGo(node);
}

void DisplayManager::followArmature(const Node* former) {
    for (const DecorativeDisplay* entry : _entries) {
        Node* node = entry->getDisplay();
        if (owns(node, former)) own(node, entry->getDisplayData()->displayType);
    }
    applyArmatureSettings();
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
        own(entry->getDisplay(), display->displayType);
        _entries.pushBack(entry);
    }
}

DecorativeDisplay* DisplayManager::getDecorativeDisplayByIndex(int index) const {
    return index >= 0 && index < _entries.size() ? _entries.at(index) : nullptr;
}

void DisplayManager::addDisplay(const DisplayData& data, int index) {
    const auto entry = newEntry();
    DisplayBuilder::addDisplay(_bone, *entry, data);
    own(entry->getDisplay(), data.displayType);
    place(entry, index);
}

void DisplayManager::addDisplay(Node* node, int index) {
    const auto entry = newEntry();
    if (node && mayOwn(node)) {
        // Unless this bone has it already, it leaves the place where it was.
        const auto holdsNode = [&](const DecorativeDisplay* other) { return other->getDisplay() == node; };
        entry->setDisplay(node);
        if (std::ranges::none_of(_entries, holdsNode)) node->removeFromParent();
    }
    entry->setDisplayData(describe(entry->getDisplay(), *entry, index));
    own(entry->getDisplay(), entry->getDisplayData()->displayType);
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

RefPtr<DisplayData> DisplayManager::describe(Node* node, DecorativeDisplay& entry, int index) {
    if (auto* skin = dynamic_cast<Skin*>(node)) return describeSkin(*skin, entry, index);
    if (dynamic_cast<extension::ShaderSprite*>(node)) return newData(DISPLAY_SHADER_SPRITE);
    if (dynamic_cast<Sprite*>(node)) return newData(DISPLAY_PLAIN_SPRITE);
    if (dynamic_cast<ParticleSystemQuad*>(node)) {
        node->cleanup();
        return newData(DISPLAY_PARTICLE);
    }
    auto* nested = dynamic_cast<Armature*>(node);
    if (!nested) return newData(DISPLAY_NONE);
    const auto data = newData(DISPLAY_ARMATURE);
    data->displayName = nested->getName();
    return data;
}

RefPtr<DisplayData> DisplayManager::describeSkin(Skin& skin, DecorativeDisplay& entry, int index) {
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
    _renderNode = node;
    _displayType = node ? entry->getDisplayData()->displayType : DISPLAY_NONE;
    _bone.setChildArmature(_displayType == DISPLAY_ARMATURE ? static_cast<Armature*>(node.get()) : nullptr);
    if (node) {
        if (_displayType == DISPLAY_PARTICLE) static_cast<ParticleSystemQuad*>(node.get())->resetSystem();
        _bone.updateColor();
        _bone.setTransformDirty(true);
    }
    applyArmatureSettings();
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
    const bool isSprite =
        _displayType == DISPLAY_SPRITE || _displayType == DISPLAY_PLAIN_SPRITE || _displayType == DISPLAY_SHADER_SPRITE;
    return isSprite && isSpriteContainPoint(static_cast<Sprite*>(_renderNode.get()), point);
}

}  // namespace engine::armature

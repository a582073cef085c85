#include "armature/displays/Skin.h"

#include "armature/Armature.h"
#include "base/autoreleased.h"
#include "math/angles.h"

namespace engine::armature {

Skin* Skin::create() {
    return autoreleased(new Skin, &Skin::init);
}

Skin* Skin::create(const std::string& file) {
    return autoreleased(new Skin, [&](Skin& skin) { return skin.initWithFile(file); });
}

Skin* Skin::createWithSpriteFrameName(const std::string& name) {
    return autoreleased(new Skin, &Skin::initWithSpriteFrameName, name);
}

bool Skin::initWithFile(const std::string& file) {
    _displayName = file;
    return ShaderSprite::initWithFile(file);
}

bool Skin::initWithSpriteFrameName(const std::string& name) {
    _displayName = name;
    return ShaderSprite::initWithSpriteFrameName(name);
}

void Skin::setSkinData(const BaseData& data) {
    _skinData.copyFrom(data);
    setScale(data.scaleX, data.scaleY);
    setRotationSkewX(data.skewX * degreesPerRadian);
    setRotationSkewY(data.skewY * -degreesPerRadian);
    setPosition(data.x, data.y);
    _skinToBone = Node::getNodeToParentTransform();
    updateArmatureTransform();
}

void Skin::updateArmatureTransform() {
    Mat4::multiply(_bone ? _bone->getNodeToArmatureTransform() : Mat4::IDENTITY, _skinToBone, &_skinToArmature);
    _inverseDirty = true;
}

Mat4 Skin::getNodeToWorldTransform() const {
    const Armature* armature = _bone ? _bone->getArmature() : nullptr;
    return armature ? armature->getNodeToWorldTransform() * _skinToArmature : _skinToArmature;
}

Mat4 Skin::getNodeToWorldTransformAR() const {
    Mat4 transform = getNodeToWorldTransform();
    transform.translate(_anchorPointInPoints.x, _anchorPointInPoints.y, 0);
    return transform;
}

}  // namespace engine::armature

#include "sprites/sliced/SlicedSprite.h"

#include "sprites/sliced/SlicedImage.h"

namespace engine::extension {

template <typename Function>
void SlicedSprite::forEachPart(Function function) {
    if (_image) function(*_image);
    for (const RefPtr<ScaleSpriteUnit>& piece : _pieces) function(*piece);
}

// --- Layout ---

void SlicedSprite::setContentSize(const Size& size) {
    if (size.equals(_contentSize)) return;
    Node::setContentSize(size);
    _layoutDirty = true;
}

void SlicedSprite::setSlicingEnabled(bool enabled) {
    if (!_image || _slicingEnabled == enabled) return;
    _slicingEnabled = enabled;
    _layoutDirty = true;
    if (enabled || !_frame) return;
    _pieces.clear();
    _image->setVisible(true);
    _image->setSpriteFrame(_frame);
}

void SlicedSprite::setCapInsets(const Rect& centre) {
    if (!_slicingEnabled) return;
    _capInsets = centre;
    _layoutDirty = true;
}

void SlicedSprite::setInsets(float left, float top, float right, float bottom) {
    if (left == 0 && top == 0 && right == 0 && bottom == 0) return setCapInsets({});
    setCapInsets({left, top, _naturalSize.width - left - right, _naturalSize.height - top - bottom});
}

void SlicedSprite::updateLayout() {
    if (!checkResLoaded() || !_layoutDirty) return;
    _layoutDirty = false;
    // The parts may have missed a move while they weren't drawn.
    _transformUpdated = true;
    if (!_image) {
        Node::setContentSize(_grid.layOut(_contentSize, _tiled && _kind->slicesX, _tiled && _kind->slicesY));
    } else if (_slicingEnabled) {
        layOutImage();
    } else {
        _image->setAnchorPoint({_kind->imageAnchor, _kind->imageAnchor});
    }
}

void SlicedSprite::layOutImage() {
    const SlicedImage sliced(*_frame, centreOf(_naturalSize), _contentSize, _tiled && _kind->slicesX,
                             _tiled && _kind->slicesY);
    Node::setContentSize(sliced.getSize());
    _image->setAnchorPoint({0, 0});
    _image->setContentSize(_contentSize);
    _image->setVisible(sliced.makeMesh(_image->getPolygonInfo()));
    _image->updateColor();
    _pieces = sliced.makePieces();
    for (const RefPtr<ScaleSpriteUnit>& piece : _pieces) adopt(*piece);
}

// --- Effects ---

void SlicedSprite::applyEffect(ShaderSprite& part) const {
    if (_effect == Effect::GREY) return part.setGrey(true);
    if (_effect == Effect::LIGHT) return part.setLight(_lightLevel);
    part.clearEffect();
}

// To switch one effect off ends the other too for an image; separate pieces keep it, as any shader sprite does.

void SlicedSprite::setGrey(bool grey) {
    _effect = grey ? Effect::GREY : Effect::NONE;
    forEachPart([&](ShaderSprite& part) { _image ? applyEffect(part) : part.setGrey(grey); });
}

void SlicedSprite::setLight(int level) {
    _lightLevel = level;
    _effect = level == ShaderSprite::noLight ? Effect::NONE : Effect::LIGHT;
    forEachPart([&](ShaderSprite& part) { _image ? applyEffect(part) : part.setLight(level); });
}

// --- Passed on ---

/// A new part gets what was set before it came.
void SlicedSprite::adopt(ShaderSprite& part) {
    part.setColor(_displayedColor);
    part.setOpacity(_displayedOpacity);
    part.setGlobalZOrder(_globalZOrder);
    part.setCameraMask(_cameraMask);
    part.setCameraDepthKey(_cameraDepthKey, false);
    if (_glProgramState) part.setGLProgramState(_glProgramState);
    applyEffect(part);
}

void SlicedSprite::updateColor() {
    forEachPart([&](Sprite& part) {
        part.setColor(_displayedColor);
        part.setOpacity(_displayedOpacity);
    });
}

void SlicedSprite::setOpacityModifyRGB(bool modify) {
    _opacityModifyRGB = modify;
    forEachPart([&](Sprite& part) { part.setOpacityModifyRGB(modify); });
}

void SlicedSprite::setGLProgram(GLProgram* program) {
    Node::setGLProgram(program);
    forEachPart([&](Sprite& part) { part.setGLProgram(program); });
}

void SlicedSprite::setGlobalZOrder(float z) {
    Node::setGlobalZOrder(z);
    forEachPart([&](Sprite& part) { part.setGlobalZOrder(z); });
}

void SlicedSprite::setCameraMask(unsigned short mask, bool applyChildren) {
    Node::setCameraMask(mask, applyChildren);
    forEachPart([&](Sprite& part) { part.setCameraMask(mask); });
}

void SlicedSprite::setCameraDepthKey(uint32_t key, bool recursive) {
    Node::setCameraDepthKey(key, recursive);
    forEachPart([&](Sprite& part) { part.setCameraDepthKey(key, false); });
}

// --- Drawing ---

void SlicedSprite::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (_resState != RES_READY || _layoutDirty) updateLayout();
    Node::visit(renderer, parentTransform, parentFlags);
}

void SlicedSprite::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (_resState == RES_READY) forEachPart([&](Sprite& part) { part.visit(renderer, transform, flags); });
}

}  // namespace engine::extension

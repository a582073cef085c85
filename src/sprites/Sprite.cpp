#include "sprites/Sprite.h"

#include <span>
#include <utility>

#include "base/autoreleased.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/textures/TextureCache.h"
#include "renderer/textures/whiteTexture.h"
#include "scene/Director.h"
#include "scene/frameCommand.h"
#include "sprites/AnimationCache.h"
#include "sprites/SpriteBatchNode.h"
#include "sprites/SpriteFrameCache.h"

namespace engine {

Sprite::Sprite() {
    _polyInfo.setQuad(&_quad);
}
Sprite::~Sprite() = default;

// --- Creation ---

Sprite* Sprite::create() {
    return autoreleased(new Sprite, &Sprite::init);
}
Sprite* Sprite::create(const std::string& file, bool async) {
    return autoreleased(new Sprite, [&](Sprite& sprite) {
        sprite.setAsyncCallback(async, nullptr);
        return sprite.initWithFile(file);
    });
}
Sprite* Sprite::create(const std::string& file, const Rect& rect) {
    return autoreleased(new Sprite, [&](Sprite& sprite) { return sprite.initWithFile(file, rect); });
}
Sprite* Sprite::create(const PolygonInfo& polygon) {
    return autoreleased(new Sprite, &Sprite::initWithPolygon, polygon);
}
Sprite* Sprite::createWithTexture(Texture2D* texture, bool async) {
    return autoreleased(new Sprite, [&](Sprite& sprite) {
        sprite.setAsyncCallback(async, nullptr);
        return sprite.initWithTexture(texture);
    });
}
Sprite* Sprite::createWithTexture(Texture2D* texture, const Rect& rect, bool rotated) {
    return autoreleased(new Sprite, [&](Sprite& sprite) { return sprite.initWithTexture(texture, rect, rotated); });
}
Sprite* Sprite::createWithSpriteFrame(SpriteFrame* frame) {
    return autoreleased(new Sprite, &Sprite::initWithSpriteFrame, frame);
}
Sprite* Sprite::createWithSpriteFrameName(const std::string& name) {
    return autoreleased(new Sprite, &Sprite::initWithSpriteFrameName, name);
}

bool Sprite::init() {
    return initWithTexture(nullptr, {});
}

/// An ETC picture's lower half is its alpha.
Rect Sprite::wholeRect(const Texture2D* texture) {
    const Size size = texture->getContentSize();
    return {0, 0, size.width, texture->isFromETC() ? size.height * 0.5f : size.height};
}

bool Sprite::initWithTexture(Texture2D* texture) {
    const bool waits = isAsyncEnabled() && !isReady(texture);
    return initWithTexture(texture, texture && !waits ? wholeRect(texture) : Rect());
}

bool Sprite::initWithTexture(Texture2D* texture, const Rect& rect, bool rotated) {
    _flippedX = _flippedY = false;
    _hasOwnBlendFunc = false;
    setAnchorPoint({0.5f, 0.5f});
    showTexture(texture);
    setTextureRect(rect, rotated, rect.size, false);
    if (texture) texture->setTextureType(Texture2D::TextureType::SPRITE);
    return true;
}

bool Sprite::initWithFile(const std::string& file) {
    if (file.empty()) return false;
    Texture2D* texture = isAsyncEnabled() ? TextureCache::getInstance()->addImageAsyncWithFormat(file, false, {})
                                          : TextureCache::getInstance()->addImage(file);
    return texture && initWithTexture(texture);
}

bool Sprite::initWithFile(const std::string& file, const Rect& rect) {
    Texture2D* texture = file.empty() ? nullptr : TextureCache::getInstance()->addImage(file);
    return texture && initWithTexture(texture, rect);
}

bool Sprite::initWithFilePOT(const std::string& file) {
    if (file.empty()) return false;
    Texture2D* texture = TextureCache::getInstance()->addImageEX(file, Texture2D::getDefaultAlphaPixelFormat(), true,
                                                                 false, isAsyncEnabled());
    return texture && initWithTexture(texture);
}

bool Sprite::initWithSpriteFrame(SpriteFrame* frame) {
    const RefPtr<SpriteFrame> kept = frame;
    if (!frame || !initWithTexture(frame->getTexture(), frame->getRect())) return false;
    setSpriteFrame(frame);
    return true;
}

bool Sprite::initWithSpriteFrameName(const std::string& name) {
    return initWithSpriteFrame(SpriteFrameCache::getInstance()->getFrameOrLog(name));
}

bool Sprite::initWithPolygon(const PolygonInfo& polygon) {
    if (!initWithFile(polygon.filename)) return false;
    showPolygon(polygon);
    return true;
}

bool Sprite::initWithPolygonData(Texture2D* texture, Size size, const std::vector<int>& vertices,
                                 const std::vector<int>& verticesUV, const std::vector<int>& triangles) {
    if (!texture) return false;
    const Size pixels(static_cast<float>(texture->getPixelsWide()), static_cast<float>(texture->getPixelsHigh()));
    if (size.equals(Size::ZERO)) size = texture->getContentSizeInPixels();
    PolygonInfo polygon;
    const bool fits = SpriteFrameCache::initializePolygonInfo(pixels, size, vertices, verticesUV,
                                                              reverseWinding(triangles), polygon, texture->isFromETC());
    if (!fits || !initWithTexture(texture)) return false;
    showPolygon(polygon);
    return true;
}

void Sprite::showPolygon(const PolygonInfo& polygon) {
    const float scale = _director->getContentScaleFactor();
    setContentSize({polygon.rect.size.width / scale, polygon.rect.size.height / scale});
    setPolygonInfo(polygon);
}

std::string Sprite::getDescription() const {
    const Texture2D* texture = drawnTexture();
    return "<Sprite | Tag = " + std::to_string(_tag) +
           ", TextureID = " + std::to_string(texture ? texture->getName() : 0) + ">";
}

// --- Texture ---

// The setters note what was asked for. What follows from a picture, its blending, program and size, is found when it is
// there: at once, or in the visit after it has arrived.

void Sprite::setTexture(Texture2D* texture) {
    if (!texture) texture = whiteTexture();
    if (_texture != texture) {
        _texture = texture;
        _hasOwnBlendFunc = false;
        if (!isReady(texture)) _resState = RES_LOADING;
    }
    if (isReady(texture)) takePicture();
    setDefaultProgram();
}

void Sprite::showTexture(Texture2D* texture) {
    _spriteFrame = nullptr;
    _unflippedOffsetFromCenter = {};
    setTexture(texture);
    _resState = isReady(_texture) ? RES_READY : RES_LOADING;
}

void Sprite::setTexture(const std::string& file) {
    showTexture(TextureCache::getInstance()->addImageEX(file, Texture2D::getDefaultAlphaPixelFormat(), false, false,
                                                        isAsyncEnabled()));
    setTextureRect(_resState == RES_READY ? wholeRect(_texture) : Rect());
}

void Sprite::takePicture() {
    updateBlendFunc();
    if (_texture->isFromETC()) _fixStrechTexel = true;
}

void Sprite::updateBlendFunc() {
    const bool premultiplied = _texture->hasPremultipliedAlpha();
    if (!_hasOwnBlendFunc) _blendFunc = BlendFunc::ofPicture(premultiplied);
    setOpacityModifyRGB(premultiplied);
}

void Sprite::setBlendFunc(const BlendFunc& blend) {
    _blendFunc = blend;
    _hasOwnBlendFunc = true;
}

void Sprite::setDefaultProgram() {
    setGLProgramState(GLProgramState::getOrCreateForPictures(isReady(_texture) && _texture->isFromETC()));
}

bool Sprite::hasOwnProgram() const {
    return _glProgramState && _glProgramState != GLProgramState::getOrCreateForPictures(false) &&
           _glProgramState != GLProgramState::getOrCreateForPictures(true);
}

// --- Pictures that come late ---

bool Sprite::checkAsyncTextureLoaded() {
    if (_resState == RES_READY) return true;
    const Texture2D* texture = !_texture && _spriteFrame ? _spriteFrame->getTexture() : _texture.get();
    const ResState state = isReady(texture) ? RES_READY : texture && texture->hasFailed() ? RES_FAILED : _resState;
    if (state == _resState) return false;
    _resState = state;
    if (state == RES_READY) finishSetUp();
    if (isAsyncEnabled()) executeRefAsyncCallback();
    return state == RES_READY;
}

/// What was chosen meanwhile stays: the result must not depend on how fast a file is read.
void Sprite::finishSetUp() {
    const bool frameWasEmpty = !_texture;
    if (frameWasEmpty) _texture = _spriteFrame->getTexture();
    takePicture();
    if (!hasOwnProgram()) setDefaultProgram();

    if (frameWasEmpty) {
        setSpriteFrame(_spriteFrame);
    } else if (!_spriteFrame && !_polyInfo.isMesh() && _rect.equals(Rect::ZERO)) {
        const Rect rect = wholeRect(_texture);
        setTextureRect(rect, _rectRotated, rect.size, false);
    } else if (_texCoordsAreGuessed) {
        updateTextureCoords();
    }
    _contentSizeDirty = true;
}

// --- Geometry ---

void Sprite::setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize, bool halfTexCoords) {
    _rectRotated = rotated;
    _halfTexCoords = halfTexCoords;
    setVertexRect(rect);
    setContentSize(untrimmedSize);
    _polyInfo.setQuad(&_quad);
    _polyInfo.rect = rect;
    const Vec2& offset = _unflippedOffsetFromCenter;
    _offsetPosition = {(_flippedX ? -offset.x : offset.x) + (_contentSize.width - rect.size.width) * 0.5f,
                       (_flippedY ? -offset.y : offset.y) + (_contentSize.height - rect.size.height) * 0.5f};
    placeQuad();
    updateTextureCoords();
    updateColor();
}

void Sprite::placeQuad() {
    const float left = _offsetPosition.x, right = left + _rect.size.width;
    const float bottom = _offsetPosition.y, top = bottom + _rect.size.height;
    _quad.bottomLeft.position = {left, bottom, 0};
    _quad.bottomRight.position = {right, bottom, 0};
    _quad.topLeft.position = {left, top, 0};
    _quad.topRight.position = {right, top, 0};
    _polyInfo.triangles.verticesChanged = true;
}

void Sprite::updateTextureCoords() {
    _texCoordsAreGuessed = !isReady(drawnTexture());
    setTextureCoords(_halfTexCoords ? Rect(_rect.origin * 0.5f, {_rect.size.width * 0.5f, _rect.size.height * 0.5f})
                                    : _rect);
}

void Sprite::setTextureCoords(const Rect& rect) {
    const Texture2D* texture = drawnTexture();
    if (!texture || texture->getPixelsWide() == 0 || texture->getPixelsHigh() == 0) return;
    const float scale = _director->getContentScaleFactor();
    const float textureWidth = static_cast<float>(texture->getPixelsWide());
    const float textureHeight = static_cast<float>(texture->getPixelsHigh());
    // A turned picture takes its width down the texture.
    const float width = (_rectRotated ? rect.size.height : rect.size.width) * scale;
    const float height = (_rectRotated ? rect.size.width : rect.size.height) * scale;
    const float inset = _fixStrechTexel ? 0.5f : 0;
    float left = (rect.origin.x * scale + inset) / textureWidth;
    float right = (rect.origin.x * scale + width - inset) / textureWidth;
    float top = (rect.origin.y * scale + inset) / textureHeight;
    float bottom = (rect.origin.y * scale + height - inset) / textureHeight;
    if (_rectRotated ? _flippedY : _flippedX) std::swap(left, right);
    if (_rectRotated ? _flippedX : _flippedY) std::swap(top, bottom);
    if (_rectRotated) {
        _quad.bottomLeft.texCoords = {left, top};
        _quad.bottomRight.texCoords = {left, bottom};
        _quad.topLeft.texCoords = {right, top};
        _quad.topRight.texCoords = {right, bottom};
    } else {
        _quad.bottomLeft.texCoords = {left, bottom};
        _quad.bottomRight.texCoords = {right, bottom};
        _quad.topLeft.texCoords = {left, top};
        _quad.topRight.texCoords = {right, top};
    }
    _polyInfo.triangles.verticesChanged = true;
}

void Sprite::setPolygonInfo(const PolygonInfo& info) {
    _polyInfo = info;
    _polyInfo.mirror(_flippedX, _flippedY, _contentSize);
    updateColor();
}

// A flipped quad exchanges its texture coordinates, so that it keeps the indices that all quads share.

void Sprite::setFlippedX(bool flipped) {
    if (_flippedX == flipped) return;
    _flippedX = flipped;
    _offsetPosition.x = _contentSize.width - _rect.size.width - _offsetPosition.x;
    std::swap(_quad.topLeft.texCoords, _quad.topRight.texCoords);
    std::swap(_quad.bottomLeft.texCoords, _quad.bottomRight.texCoords);
    applyFlips();
}

void Sprite::setFlippedY(bool flipped) {
    if (_flippedY == flipped) return;
    _flippedY = flipped;
    _offsetPosition.y = _contentSize.height - _rect.size.height - _offsetPosition.y;
    std::swap(_quad.topLeft.texCoords, _quad.bottomLeft.texCoords);
    std::swap(_quad.topRight.texCoords, _quad.bottomRight.texCoords);
    applyFlips();
}

void Sprite::applyFlips() {
    _polyInfo.mirror(_flippedX, _flippedY, _contentSize);
    placeQuad();
}

void Sprite::setFixStrechTexel(bool fix) {
    _fixStrechTexel = fix;
    updateTextureCoords();
}

// --- Frames ---

void Sprite::setSpriteFrame(SpriteFrame* frame) {
    if (!frame) return;
    _spriteFrame = frame;
    _unflippedOffsetFromCenter = frame->getOffset();
    if (!frame->getTexture()) {
        // Its sheet is still loading; the size is known already.
        _texture = nullptr;
        _hasOwnBlendFunc = false;
        setContentSize(frame->getOriginalSize());
        _resState = RES_LOADING;
        return;
    }
    if (frame->getTexture() != _texture) setTexture(frame->getTexture());
    setTextureRect(frame->getRect(), frame->isRotated(), frame->getOriginalSize(), frame->isLowRes());
    if (frame->hasPolygonInfo()) setPolygonInfo(frame->getPolygonInfo());
    if (frame->hasAnchorPoint()) setAnchorPoint(frame->getAnchorPoint());
}

void Sprite::setSpriteFrame(const std::string& name) {
    setSpriteFrame(SpriteFrameCache::getInstance()->getFrameOrLog(name));
}

void Sprite::setDisplayFrameWithAnimationName(const std::string& animationName, ssize_t frameIndex) {
    const Animation* animation = AnimationCache::getInstance()->getAnimation(animationName);
    if (!animation || frameIndex < 0 || frameIndex >= animation->getFrames().size()) return;
    setSpriteFrame(animation->getFrames().at(frameIndex)->getSpriteFrame());
}

SpriteFrame* Sprite::getSpriteFrame() const {
    if (_spriteFrame) return _spriteFrame;
    const float scale = _director->getContentScaleFactor();
    const Rect pixels(_rect.origin * scale, {_rect.size.width * scale, _rect.size.height * scale});
    return SpriteFrame::createWithTexture(_texture, pixels, _rectRotated, _unflippedOffsetFromCenter * scale,
                                          {_contentSize.width * scale, _contentSize.height * scale});
}

bool Sprite::isFrameDisplayed(const SpriteFrame* frame) const {
    return frame && frame->getTexture() && _texture && frame->getTexture()->getName() == _texture->getName() &&
           frame->getRect().equals(_rect) && frame->getOffset().equals(_unflippedOffsetFromCenter);
}

Rect Sprite::getSourceColorRect() const {
    return _spriteFrame ? _spriteFrame->getTrimmedRectInOriginal() : Rect({0, 0}, _contentSize);
}

// --- Colour ---

void Sprite::setOpacityModifyRGB(bool modify) {
    if (_opacityModifyRGB == modify) return;
    _opacityModifyRGB = modify;
    updateColor();
}

void Sprite::updateColor() {
    Color4B color(_displayedColor.r, _displayedColor.g, _displayedColor.b, _displayedOpacity);
    if (_opacityModifyRGB && color.a != 255) {
        const double by = color.a / 255.0;
        color = {static_cast<uint8_t>(color.r * by), static_cast<uint8_t>(color.g * by),
                 static_cast<uint8_t>(color.b * by), color.a};
    }
    Triangles& triangles = _polyInfo.triangles;
    for (int i = 0; i < triangles.vertCount; ++i) triangles.verts[i].color = color;
    triangles.verticesChanged = true;
}

// --- Drawing ---

void Sprite::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    const bool ready = checkAsyncTextureLoaded();
    if (!_visible) return;
    uint32_t flags = processParentFlags(parentTransform, parentFlags);
    if (flags & FLAGS_DIRTY_MASK) {
        updateClipRectVisibility();
        _trianglesCommand.setTransformChanged();
    }
    bool onCamera = false;
    if (!visitCameraStep(flags, onCamera)) return;
    const bool drawsItself = onCamera && _insideClipRect && ready;
    if (_children.empty()) {
        if (drawsItself) draw(renderer, _modelViewTransform, flags);
        return;
    }
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW);
    _director->loadMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    visitChildren(renderer, flags, drawsItself);
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

bool Sprite::updateInsideBounds(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (flags & (FLAGS_INSIDE_VIEW | FLAGS_OUTSIDE_VIEW)) {
        _insideBounds = flags & FLAGS_INSIDE_VIEW;
    } else if ((flags & (FLAGS_DIRTY_MASK | FLAGS_CAMERA_CHANGED)) || _multiCameraMask) {
        _insideBounds = renderer->checkVisibility(transform, _contentSize);
    }
    return _insideBounds;
}

void Sprite::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    const Texture2D* texture = drawnTexture();
    if (!isReady(texture)) return;
    if (!renderer->isTransientMode() && !updateInsideBounds(renderer, transform, flags)) return;
    const float order = _batchNode ? _batchNode->getGlobalZOrder() : _globalZOrder;
    GLProgramState* state = _batchNode ? _batchNode->getGLProgramState() : _glProgramState.get();
    const BlendFunc& blend = _batchNode ? _batchNode->getBlendFunc() : _blendFunc;
    TrianglesCommand& command = frameCommand(*renderer, _trianglesCommand, *this, flags);
    command.init(order, texture->getName(), state, blend, _polyInfo.triangles, transform, flags);
    if (&command == &_trianglesCommand) _polyInfo.triangles.verticesChanged = false;
    renderer->addCommand(&command);
}

// --- In a batch ---

Texture2D* Sprite::drawnTexture() const {
    return _batchNode ? _batchNode->getTexture() : _texture.get();
}

void Sprite::setParent(Node* parent) {
    Node::setParent(parent);
    auto* batch = dynamic_cast<SpriteBatchNode*>(parent);
    if (!batch) {
        const auto* sprite = dynamic_cast<Sprite*>(parent);
        batch = sprite ? sprite->_batchNode : nullptr;
    }
    if (batch != _batchNode) setBatchNode(batch);
}

void Sprite::setBatchNode(SpriteBatchNode* batch) {
    _batchNode = batch;
    if (batch) setCameraMask(batch->getCameraMask(), false);
    updateTextureCoords();
    for (Node* child : _children) {
        if (auto* sprite = dynamic_cast<Sprite*>(child)) sprite->setBatchNode(batch);
    }
}

// --- As a skin ---

const Mat4& Sprite::updateArmatureTransform(const Mat4& boneToArmature) {
    if (!_skinTransform) _skinTransform = std::make_unique<Mat4>();
    return *_skinTransform = boneToArmature * getNodeToParentTransform();
}

void Sprite::updateSkinTransform() {
    placeSkin(_skinTransform ? *_skinTransform : Mat4::IDENTITY);
}

void Sprite::placeSkin(const Mat4& transform) {
    if (_spriteFrame && _spriteFrame->hasPolygonInfo()) {
        setPolygonInfo(_spriteFrame->getPolygonInfo());
    } else if (_polyInfo.isMesh()) {
        return;  // Its vertices exist only once: they would be moved again and again.
    }
    placeQuad();
    const float* m = transform.m;
    for (TexturedVertex& vertex : std::span(_polyInfo.triangles.verts, _polyInfo.triangles.vertCount)) {
        const float x = vertex.position.x, y = vertex.position.y;
        vertex.position =
            _visible ? Vec3(m[0] * x + m[4] * y + m[12], m[1] * x + m[5] * y + m[13], _positionZ) : Vec3();
    }
}

}  // namespace engine

#include "armature/Armature.h"
#include "armature/displays/Skin.h"
#include "drawing/DrawPrimitives.h"
#include "renderer/Renderer.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"

namespace engine::armature {

using extension::ShaderSprite;

static constexpr uint32_t viewFlags = Node::FLAGS_INSIDE_VIEW | Node::FLAGS_OUTSIDE_VIEW;

void Armature::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!_visible) return;
    refreshBoundingBox();
    uint32_t flags = processParentFlags(parentTransform, parentFlags);
    bool onCamera = false;
    if (!visitCameraStep(flags, onCamera) || !onCamera) return;
    updateInsideBounds(renderer, flags);
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    sortAllChildren();
    // What a render texture captures needn't be in any camera's view.
    if (_insideBounds || renderer->isTransientMode()) flags = (flags & ~viewFlags) | FLAGS_INSIDE_VIEW;
    draw(renderer, _modelViewTransform, flags);
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

void Armature::updateInsideBounds(Renderer* renderer, uint32_t flags) {
    if (flags & viewFlags) {
        _insideBounds = flags & FLAGS_INSIDE_VIEW;
    } else if ((flags & (FLAGS_DIRTY_MASK | FLAGS_CAMERA_CHANGED)) || _multiCameraMask) {
        Mat4 corner = _modelViewTransform;
        corner.translate(_boundingBox.origin.x, _boundingBox.origin.y, 0);
        _insideBounds = renderer->checkVisibility(corner, _contentSize);
    }
}

void Armature::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    bool hasNodesInFront = false;
    for (ssize_t i = 0; i < _children.size(); ++i) {
        Node* child = _children.at(i);
        if (const Bone* bone = Bone::from(child)) {
            if (!(flags & FLAGS_OUTSIDE_VIEW) && bone->isVisible()) drawBone(*bone, renderer, transform, flags);
        } else if (child->getLocalZOrder() < 0) {
            visitPart(*child, renderer, transform, flags & ~viewFlags);
        } else {
            hasNodesInFront = true;
        }
    }
    for (ssize_t i = 0; hasNodesInFront && i < _children.size(); ++i) {
        Node* child = _children.at(i);
        if (!Bone::from(child) && child->getLocalZOrder() >= 0) visitPart(*child, renderer, transform, flags);
    }
}

void Armature::visitPart(Node& node, Renderer* renderer, const Mat4& transform, uint32_t flags) {
    node.setCameraMask(_cameraMask, true);
    node.visit(renderer, transform, flags);
}

void Armature::drawBone(const Bone& bone, Renderer* renderer, const Mat4& transform, uint32_t flags) {
    Node* display = bone.getDisplayRenderNode();
    if (!display || !bone.getDisplayManager()->isVisible()) return;
    switch (bone.getDisplayRenderNodeType()) {
        case DISPLAY_SPRITE:
        case DISPLAY_PLAIN_SPRITE:
        case DISPLAY_SHADER_SPRITE:
            return drawSprite(bone, renderer, transform, flags);
        case DISPLAY_ARMATURE:
            return display->draw(renderer,
                                 transform * bone.getNodeToArmatureTransform() * display->getNodeToParentTransform(),
                                 flags | FLAGS_TRANSFORM_DIRTY);
        default:
            // It has missed every move that the armature made while it wasn't shown.
            return visitPart(*display, renderer, transform, flags | FLAGS_TRANSFORM_DIRTY);
    }
}

static BlendFunc chooseBlend(const BlendFunc& ofBone, const BlendFunc& ofArmature, const Texture2D* texture) {
    if (ofBone != BlendFunc::ALPHA_PREMULTIPLIED) return ofBone;
    if (ofArmature != BlendFunc::ALPHA_PREMULTIPLIED) return ofArmature;
    return texture && !texture->hasPremultipliedAlpha() ? BlendFunc::ALPHA_NON_PREMULTIPLIED : ofArmature;
}

void Armature::drawSprite(const Bone& bone, Renderer* renderer, const Mat4& transform, uint32_t flags) {
    auto& sprite = *static_cast<Sprite*>(bone.getDisplayRenderNode());
    if (!sprite.checkAsyncTextureLoaded() || !sprite.isVisible() || bone.getDisplayRenderNode() != &sprite) return;
    const bool isSkin = bone.getDisplayRenderNodeType() == DISPLAY_SPRITE;
    const auto place = [&] {
        const Mat4 parent = isSkin ? transform : transform * bone.getNodeToArmatureTransform();
        return parent * sprite.getNodeToParentTransform();
    };
    // The armature's box is that of an earlier pose: out of view it proves nothing.
    if (!(flags & FLAGS_INSIDE_VIEW) && !renderer->checkVisibility(place(), sprite.getContentSize())) return;
    flags |= FLAGS_INSIDE_VIEW;
    sprite.setBlendFunc(chooseBlend(bone.getBlendFunc(), _blendFunc, sprite.getTexture()));
    bool& verticesChanged = sprite.getPolygonInfo().triangles.verticesChanged;
    verticesChanged = false;
    if (isSkin) {
        sprite.updateTransform();
    } else {
        sprite.updateSkinTransform();
    }
    if (std::exchange(verticesChanged, true)) return sprite.draw(renderer, transform, flags);
    // A mesh without a sprite frame keeps its vertices: it gets to its bone by the matrix.
    sprite.draw(renderer, place(), flags);
}

void Armature::drawContour() const {
    for (const Bone* bone : _bones) {
        const ColliderDetector* detector = bone->getColliderDetector();
        if (!detector) continue;
        for (const ColliderBody* body : detector->getColliderBodyList()) {
            DrawPrimitives::drawPoly(body->getCalculatedVertexList(), true);
        }
    }
}

// --- What the displays take from the armature ---

void Armature::forEachPart(const std::function<void(Node&)>& step) const {
    for (Node* child : _children) {
        const Bone* bone = Bone::from(child);
        if (Node* part = bone ? bone->getDisplayRenderNode() : child) step(*part);
    }
}

void Armature::setPositionZ(float z) {
    if (z == _positionZ) return;
    Node::setPositionZ(z);
    forEachPart([&](Node& part) { part.setPositionZ(z); });
}

void Armature::setGlobalZOrder(float z) {
    if (z == _globalZOrder) return;
    Node::setGlobalZOrder(z);
    forEachPart([&](Node& part) { part.setGlobalZOrder(z); });
}

void Armature::setCameraMask(unsigned short mask, bool applyChildren) {
    Node::setCameraMask(mask, false);
    forEachPart([&](Node& part) {
        if (applyChildren || !_children.contains(&part)) part.setCameraMask(mask, applyChildren);
    });
}

void Armature::setCameraDepthKey(uint32_t key, bool) {
    _cameraDepthKey = key;
    forEachPart([&](Node& part) { part.setCameraDepthKey(key, true); });
}

// --- Effects ---

void Armature::forEachShaderDisplay(const std::function<void(ShaderSprite&)>& step) const {
    for (const Bone* bone : _bones) {
        if (ShaderSprite* display = bone->getShaderDisplay()) step(*display);
    }
}

void Armature::setLight(int level) {
    const bool changes = level != _lightLevel.value_or(ShaderSprite::noLight);
    _lightLevel = static_cast<uint8_t>(level);
    if (changes) forEachShaderDisplay([&](ShaderSprite& display) { display.setLight(level); });
}

void Armature::setHSL(bool on, int hue, int saturation, int brightness) {
    const HSL values{hue, static_cast<int16_t>(saturation), static_cast<int16_t>(brightness)};
    if (on ? _hsl == values : !_hsl) return;
    _hsl = on ? std::optional(values) : std::nullopt;
    forEachShaderDisplay([&](ShaderSprite& display) { display.setHSL(on, hue, saturation, brightness); });
}

void Armature::setCustomEffect(bool on, GLProgramState* state, bool enableBatchDraw) {
    if (!on) state = nullptr;
    if (state == _customEffectState) return;
    _customEffectState = state;
    _customEffectBatchDraw = state && enableBatchDraw;
    forEachShaderDisplay(
        [&](ShaderSprite& display) { display.setCustomEffect(state != nullptr, state, _customEffectBatchDraw); });
}

void Armature::applyEffectsToDisplay(ShaderSprite& display) const {
    if (_lightLevel) return display.setLight(*_lightLevel);
    if (_hsl) return display.setHSL(true, _hsl->hue, _hsl->saturation, _hsl->brightness);
    if (_customEffectState) return display.setCustomEffect(true, _customEffectState, _customEffectBatchDraw);
    display.clearEffect();
}

}  // namespace engine::armature

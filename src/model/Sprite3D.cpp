#include "model/Sprite3D.h"

#include "base/Scheduler.h"
#include "base/autoreleased.h"
#include "model/Sprite3DBatchNode.h"
#include "model/lights/GlobalEffectManager.h"
#include "model/looks/ModelPainter.h"
#include "model/nodeIn3D.h"
#include "renderer/Renderer.h"
#include "scene/Director.h"

namespace engine {

Sprite3D::Sprite3D() : _animator(_skeleton) {}

Sprite3D::~Sprite3D() {
    if (_ticking) _scheduler->unscheduleUpdate(&_animator, true);
    setCastShadow(false);
}

Sprite3D* Sprite3D::create() {
    return autoreleased(new Sprite3D);
}

Sprite3D* Sprite3D::create(const std::string& file) {
    Sprite3D* model = create();
    return model->initWithFile(file) ? model : nullptr;
}

// --- Copies ---

Sprite3D* Sprite3D::clone() {
    Sprite3D* copy = create();
    copy->_skeleton = getPose();
    for (const RefPtr<Mesh>& mesh : _meshes) {
        copy->_meshes.push_back(mesh->clone());
        copy->_meshes.back()->look.overlay.reset();
    }
    copy->_box = _box;
    copy->_customBox = _customBox;
    copy->_boxCheck = _boxCheck;
    copy->_sphereCheck = _sphereCheck;
    copy->_sphereRadius = _sphereRadius;
    copy->_lightMask = _lightMask;
    if (_shadowCasting) copy->setCastShadow(true, *_shadowCasting);
    copy->setName(_name);
    copy->setColor(_realColor);
    copy->setOpacity(_realOpacity);
    copy->setGlobalZOrder(_globalZOrder);
    copy->setCameraMask(_cameraMask);

    cloneChildrenInto(*this, *copy);
    for (const Attachment& attachment : _attachments) {
        cloneChildrenInto(*attachment.node, *copy->getAttachNode(_skeleton.getNodeDatas().nodes[attachment.bone].id));
    }
    return copy;
}

void Sprite3D::cloneChildrenInto(Node& source, Node& target) {
    for (Node* child : source.getChildren()) {
        auto* model = dynamic_cast<Sprite3D*>(child);
        if (!model) continue;
        Sprite3D* copy = model->clone();
        copy->setNodeToParentTransformByDecompose(model->getNodeToParentTransform());
        copy->setVisible(model->isVisible());
        target.addChild(copy, model->getLocalZOrder());
    }
}

// --- Meshes ---

std::vector<Mesh*> Sprite3D::getMeshesByName(const std::string& meshName) const {
    std::vector<Mesh*> found;
    for (Mesh* mesh : _meshes) {
        if (meshName.empty() || mesh->getName() == meshName) found.push_back(mesh);
    }
    return found;
}

Mesh* Sprite3D::getMeshByName(const std::string& meshName) const {
    const std::vector<Mesh*> found = getMeshesByName(meshName);
    return found.empty() ? nullptr : found.front();
}

// --- Shadows ---

void Sprite3D::setCastShadow(bool casts, const ShadowCasting& casting) {
    if (casts) {
        GlobalEffectManager::getInstance()->addShadowCaster(this);
    } else if (_shadowCasting) {
        GlobalEffectManager::getInstance()->removeShadowCaster(this);
    }
    _shadowCasting = casts ? std::optional(casting) : std::nullopt;
}

void Sprite3D::setReceiveShadow(bool receives, const std::string& meshName, uint32_t lightMask) {
    for (Mesh* mesh : getMeshesByName(meshName)) mesh->setReceiveShadow(receives, lightMask);
}

bool Sprite3D::isReceiveShadow() const {
    return std::ranges::any_of(_meshes, [](const Mesh* mesh) { return mesh->isReceiveShadow(); });
}

// --- Drawing ---

void Sprite3D::setParent(Node* parent) {
    Node::setParent(parent);
    _inBatch = dynamic_cast<Sprite3DBatchNode*>(parent);
}

void Sprite3D::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!_visible) return;
    uint32_t flags = processParentFlags(parentTransform, parentFlags) | flagsIn3D(*this);
    if (_inBatch && _children.empty()) return;
    updateDepthKeyIn3D(*this, parentFlags);
    bool onCamera = false;
    if (!visitCameraStep(flags, onCamera)) return;
    const bool drawsItself = !_inBatch && (renderer->renderingGlobalEffects ? isCastShadow() : onCamera);
    if (drawsItself) flags = checkView(flags);
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    visitChildren(renderer, flags, drawsItself);
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

void Sprite3D::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    // Its planar shadow may be in view while the model isn't.
    const bool needsDraw = _inView || (_shadowCasting && GlobalEffectManager::getInstance()->getPlanarLight());
    if (_meshes.empty() || !needsDraw) return;
    if (!_painter) _painter = std::make_unique<ModelPainter>();
    _painter->paint(*renderer, {.node = *this,
                                .meshes = _meshes,
                                .transform = transform,
                                .flags = flags,
                                .lightMask = _lightMask,
                                .shadowCasting = _shadowCasting,
                                .inView = _inView,
                                .pose = &getPose()});
}

}  // namespace engine

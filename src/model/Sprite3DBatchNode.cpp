#include "model/Sprite3DBatchNode.h"

#include <algorithm>

#include "base/Configuration.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "model/nodeIn3D.h"
#include "renderer/Renderer.h"
#include "scene/Director.h"

namespace engine {

static bool canDrawInstances() {
    static constexpr const char* needed[] = {"GL_ARB_instanced_arrays", "GL_ARB_draw_instanced",
                                             "GL_ARB_texture_float"};
    const std::string extensions = Configuration::getInstance()->getValue("gl.extensions").asString();
    return std::ranges::all_of(needed, [&](const char* name) { return extensions.find(name) != std::string::npos; });
}

Sprite3DBatchNode::Sprite3DBatchNode() : _model(Sprite3D::create()) {
    _groups.back().copies.areFading = true;
}

Sprite3DBatchNode* Sprite3DBatchNode::create() {
    return autoreleased(new Sprite3DBatchNode);
}

bool Sprite3DBatchNode::initWithFile(const std::string& file) {
    if (!canDrawInstances()) {
        logError("ERROR: OpenGL version not support draw instance");
        return false;
    }
    if (!_model->initWithFile(file)) return false;
    for (Node* child : _children) lendSkeleton(child);
    return true;
}

// --- Children ---

void Sprite3DBatchNode::addChildHelper(Node* child, int localZOrder, int tag, const std::string& name, bool setTag) {
    Node::addChildHelper(child, localZOrder, tag, name, setTag);
    if (child && child->getParent() == this) lendSkeleton(child);
}

void Sprite3DBatchNode::lendSkeleton(Node* child) {
    auto* model = dynamic_cast<Sprite3D*>(child);
    if (model && _model->getData()) model->borrowSkeleton(*_model->getData());
}

void Sprite3DBatchNode::addBatchChild(Sprite3D* child) {
    if (child->getParent() != this) addChild(child);
}

void Sprite3DBatchNode::addChildAndAnimation(Sprite3D* child, Animation3D* animation, int startFrame, int endFrame,
                                             bool loop, float frameRate, float transTime, int firstStartFrame) {
    addBatchChild(child);
    child->playAnimWithFrames(animation, startFrame, endFrame, loop, firstStartFrame, frameRate, transTime);
}

// --- Drawing ---

void Sprite3DBatchNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!_visible) return;
    uint32_t flags = processParentFlags(parentTransform, parentFlags) | flagsIn3D(*this);
    updateDepthKeyIn3D(*this, parentFlags);
    bool onCamera = false;
    if (!visitCameraStep(flags, onCamera)) return;
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    visitChildren(renderer, flags, renderer->renderingGlobalEffects ? _model->isCastShadow() : onCamera);
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

void Sprite3DBatchNode::addCopy(Sprite3D& child) {
    const Skeleton3D* pose = &child.getPose();
    if (pose->getData() != _model->getData()) {
        _borrowedPoses.emplace_back(_model->getData()).copyPose(*pose);
        pose = &_borrowedPoses.back();
    }
    const Color4F color(child.getDisplayedColor());
    const float opacity = static_cast<float>(child.getDisplayedOpacity()) / 255;
    ModelPainter::Copies& copies = _groups[opacity < 1].copies;
    copies.instances.push_back({child.getNodeToParentTransform(),
                                {color.r, color.g, color.b, opacity},
                                static_cast<float>(copies.poses.size())});
    copies.poses.push_back(pose);
}

void Sprite3DBatchNode::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (!_model->getData()) return;
    for (Node* child : _children) {
        auto* model = dynamic_cast<Sprite3D*>(child);
        if (model && model->isVisible()) addCopy(*model);
    }
    for (auto& [copies, painter] : _groups) {
        if (copies.poses.empty()) continue;
        painter.paint(*renderer, {.node = *this,
                                  .meshes = _model->getMeshes(),
                                  .transform = transform,
                                  .flags = flags,
                                  .lightMask = _model->getLightMask(),
                                  .shadowCasting = _model->getShadowCasting(),
                                  .copies = &copies});
        copies.instances.clear();
        copies.poses.clear();
    }
    _borrowedPoses.clear();
}

}  // namespace engine

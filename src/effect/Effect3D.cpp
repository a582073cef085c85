#include "effect/Effect3D.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "model/looks/MaskedDraws.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/frameCommand.h"

namespace engine {

Effect3D* Effect3D::create() {
    return autoreleased(new Effect3D);
}

Effect3D* Effect3D::create(const std::string& path, bool reversed, bool disableIndependent) {
    Effect3D* node = create();
    return node->initWithFile(path, reversed, disableIndependent) ? node : nullptr;
}

Effect3D* Effect3D::createNested(const std::string& path, const CEffect& outer, bool disableIndependent) {
    if (!outer.mayNest(path)) return nullptr;
    Effect3D* node = create();
    node->_effect.setOuter(outer);
    return node->initWithFile(path, outer.isReversed(), disableIndependent) ? node : nullptr;
}

Effect3D::~Effect3D() {
    // Units may be children, which leave while this is still a whole node.
    _effect.clear();
}

bool Effect3D::initWithFile(const std::string& path, bool reversed, bool disableIndependent) {
    ++_loadCount;
    if (!_effect.Load(path, isAsyncEnabled(), reversed, disableIndependent)) {
        logError("Can not load gfx:%s", path.c_str());
        return false;
    }
    if (_running) startUpdates();
    return true;
}

bool Effect3D::isLoop() const {
    return _effect.getResource() && _effect.getResource()->isLoop();
}

bool Effect3D::isOverlay() const {
    return _effect.getResource() && _effect.getResource()->hasOverlay();
}

AABB Effect3D::getAABB() const {
    if (!_effect.getResource()) return {Vec3::ZERO, Vec3::ZERO};
    AABB box = _effect.getResource()->getBox();
    box.transform(getNodeToWorldTransform());
    return box;
}

void Effect3D::setOnlyKeepWorldTranslate(bool only) {
    _onlyKeepWorldTranslate = only;
    _transformUpdated = true;
}

// --- Playing ---

void Effect3D::startUpdates() {
    unscheduleUpdate();
    scheduleUpdateWithPriority(1);
}

void Effect3D::onEnter() {
    Node::onEnter();
    startUpdates();
}

void Effect3D::setParent(Node* parent) {
    _effect.handOverOverlay();
    Node::setParent(parent);
    if (!parent) _effect.leaveOuter();
}

void Effect3D::onExitAndCleanup() {
    _effect.handOverOverlay();
    Node::onExitAndCleanup();
}

void Effect3D::destroy() {
    _effect.handOverOverlay();
    Node::destroy();
}

void Effect3D::update(float dt) {
    _effect.update(true, _independenceUpdate ? _director->getDeltaTime() : dt);
    if (!_parent || !_effect.isFinished()) return;
    unscheduleUpdate();
    reportFinish(*this, [this, finishedLoad = _loadCount] { return _loadCount == finishedLoad; });
}

// --- Drawing ---

void Effect3D::checkLoaded() {
    if (_effect.poll() && isAsyncEnabled()) executeRefAsyncCallback();
}

void Effect3D::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    checkLoaded();
    if (!_onlyKeepWorldTranslate) return DepthSortedNode::visit(renderer, parentTransform, parentFlags);
    Mat4 translation;
    Mat4::createTranslation(Vec3(parentTransform.m + 12), &translation);
    DepthSortedNode::visit(renderer, translation, parentFlags);
}

/// After prior effects come the layers from 3 down, and in each the farthest first.
uint32_t Effect3D::sortKeyFor(uint32_t depth, uint32_t) const {
    const uint32_t layer = _effect.getResource() ? _effect.getResource()->getSortLayer() : 3;
    return layer << 24 | depth;
}

bool Effect3D::prepareDraw(Renderer& renderer, uint32_t& flags, bool onCamera) {
    flags |= _noDepthTest || (flags & FLAGS_DEPTH_KEY_TO_CHILDREN) ? FLAGS_DEPTH_KEY_TO_CHILDREN : FLAGS_DEPTH_KEY_OWN;
    const bool isShown = _enabled && _effect.isReady();
    // Its models may cast shadows, but they don't turn to a light as they do to a camera.
    if (renderer.renderingGlobalEffects || !isShown || !onCamera) return isShown && renderer.renderingGlobalEffects;
    Camera* camera = Camera::getVisitingCamera();
    _effect.setTransform(_modelViewTransform, camera);
    return camera && camera->isVisibleInFrustum(_effect.getAABB());
}

void Effect3D::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    Camera* camera = Camera::getVisitingCamera();
    if (!camera) return;
    // In a group of their own the emitters keep their order, wherever the effect is sorted to.
    GroupCommand& group = frameCommand(*renderer, _groupCommand, *this, flags);
    group.init(_globalZOrder, transform, flags);
    renderer->addCommand(&group);
    const MaskedDraws::SharedShadowsSection shadows(*renderer);
    renderer->pushGroup(group.getRenderQueueID());
    _effect.getRenderer().draw({*renderer, *this, transform, camera->getCachedViewMatrix(),
                                camera->getViewProjectionMatrixCached(false), _effect.getRenderFlags(), flags});
    renderer->popGroup();
}

}  // namespace engine

#include <algorithm>
#include <regex>

#include "base/log.h"
#include "renderer/Renderer.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/Node.h"
#include "scene/Scene.h"
#include "scene/events/EventDispatcher.h"
#include "script/scriptErrors.h"

namespace engine {

// Children, their order, and the visit that walks them.

static uint32_t lastArrival = 0;

// --- Adding ---

bool Node::canAddChild(const Node* child) const {
    if (!child) return false;
    // A parent that only waits for the end of the frame has no say any more.
    bool refused = child->_parent && !child->_parent->isPendingDelete();
    for (const Node* node = this; node && !refused; node = node->_parent) refused = node == child;
    if (refused) {
        logError("ERROR:child already added. It can't be added again,py stack:\n: %s", GetPyStackInfo().c_str());
    }
    return !refused;
}

void Node::addChild(Node* child) {
    if (child) addChild(child, child->_localZOrder, child->_name);
}

void Node::addChild(Node* child, int localZOrder) {
    if (child) addChild(child, localZOrder, child->_name);
}

void Node::addChild(Node* child, int localZOrder, const std::string& name) {
    if (canAddChild(child)) addChildHelper(child, localZOrder, -1, name, false);
}

void Node::addChild(Node* child, int localZOrder, int tag) {
    if (canAddChild(child)) addChildHelper(child, localZOrder, tag, "", true);
}

void Node::addChildHelper(Node* child, int localZOrder, int tag, const std::string& name, bool setTag) {
    if (_children.empty()) _children.reserve(4);
    _transformUpdated = true;
    _reorderChildDirty = true;
    _children.pushBack(child);
    child->_setLocalZOrder(localZOrder);
    if (setTag) {
        child->setTag(tag);
    } else {
        child->setName(name);
    }
    child->setParent(this);
    if (_autoChildCameraMask) {
        child->setCameraMask(_cameraMask, true);
        child->_autoChildCameraMask = true;
    }
    child->updateOrderOfArrival();
    // The child may still carry the clipping and the tint of a parent that died, or that lost all children at once.
    if (_hasClipRect) {
        child->setClipRect(_clipRect);
    } else if (child->_hasClipRect) {
        child->resetClipRect();
    }
    if (_running) {
        child->onEnter();
        if (_isTransitionFinished) child->onEnterTransitionDidFinish();
    }
    if (_cascadeColorEnabled || child->getDisplayedColor() != child->getColor()) child->updateCascadeColor();
    if (_cascadeOpacityEnabled || child->getDisplayedOpacity() != child->getOpacity()) child->updateCascadeOpacity();
}

void Node::setParent(Node* parent) {
    _parent = parent;
    markTransformDirty();
}

// --- Removing ---

void Node::removeFromParentAndCleanup(bool cleanup) {
    if (_parent) _parent->removeChild(this, cleanup);
}

void Node::removeChild(Node* child, bool cleanup) {
    const ssize_t index = _children.getIndex(child);
    if (index >= 0) detachChild(child, index, cleanup);
}

void Node::removeChildByTag(int tag, bool cleanup) {
    if (Node* child = getChildByTag(tag)) removeChild(child, cleanup);
}

void Node::removeChildByName(const std::string& name, bool cleanup) {
    if (Node* child = getChildByName(name)) removeChild(child, cleanup);
}

void Node::detachChild(Node* child, ssize_t index, bool cleanup) {
    if (_running && cleanup) {
        child->onExitAndCleanup();
    } else if (_running) {
        child->onExit();
    }
    letGo(child, index);
}

void Node::destroyChild(Node* child) {
    const ssize_t index = _children.getIndex(child);
    if (index < 0) return;
    child->destroy();
    letGo(child, index);
}

void Node::letGo(Node* child, ssize_t index) {
    // Leaving the scene may have run scripts that changed the children.
    if (index >= _children.size() || _children.at(index) != child) index = _children.getIndex(child);
    if (index < 0) return;
    child->setParent(nullptr);
    if (child->_hasClipRect) child->resetClipRect();
    if (_cascadeColorEnabled && child->getDisplayedColor() != child->getColor()) {
        child->updateDisplayedColor({255, 255, 255});
    }
    if (_cascadeOpacityEnabled && child->getDisplayedOpacity() != child->getOpacity()) {
        child->updateDisplayedOpacity(255);
    }
    _children.erase(index);
}

void Node::removeAllChildrenWithCleanup(bool) {
    // Children leave first, so that what they do on the way out finds a tree without them.
    Vector<Node*> children;
    std::swap(children, _children);
    for (Node* child : children) {
        if (_running) {
            child->onExitAndCleanup();
        } else {
            child->cleanup();
        }
        child->setParent(nullptr);
        if (child->_hasClipRect) child->resetClipRect();
    }
}

// --- Order ---

void Node::setLocalZOrder(int z) {
    if (_localZOrder == z) return;
    _setLocalZOrder(z);
    if (_parent) _parent->reorderChild(this, z);
}

void Node::updateOrderOfArrival() {
    _orderOfArrival = ++lastArrival;
}

void Node::setGlobalZOrder(float z) {
    if (_globalZOrder == z) return;
    _globalZOrder = z;
    _eventDispatcher->setDirtyForNode(this);
}

void Node::setGlobalZOrderRecursive(float z) {
    setGlobalZOrder(z);
    for (Node* child : _children) child->setGlobalZOrderRecursive(z);
}

void Node::reorderChild(Node* child, int localZOrder) {
    _reorderChildDirty = true;
    child->updateOrderOfArrival();
    child->_setLocalZOrder(localZOrder);
    // An event may come before the next visit sorts the children.
    _eventDispatcher->setDirtyForNode(child);
}

/// Moves each node that is out of order forward to its place. False when there was too much to move for that.
static bool sortNearlySorted(Vector<Node*>& nodes, auto before) {
    ssize_t movesLeft = 8 * nodes.size();
    for (auto next = nodes.begin(); next != nodes.end() && movesLeft >= 0; ++next) {
        Node* const node = *next;
        auto place = next;
        for (; place != nodes.begin() && before(node, place[-1]); --place) *place = place[-1];
        *place = node;
        movesLeft -= next - place;
    }
    return movesLeft >= 0;
}

void Node::sortAllChildren() {
    if (!_reorderChildDirty) return;
    const auto before = [](const Node* a, const Node* b) {
        return a->_localZOrder != b->_localZOrder ? a->_localZOrder < b->_localZOrder
                                                  : a->_orderOfArrival < b->_orderOfArrival;
    };
    // Usually one child was added, or some have passed their neighbours.
    if (!sortNearlySorted(_children, before)) std::sort(_children.begin(), _children.end(), before);
    _reorderChildDirty = false;
    _eventDispatcher->setDirtyForNode(this);
}

// --- Looking up ---

Node* Node::getChildByTag(int tag) const {
    for (Node* child : _children) {
        if (child->_tag == tag) return child;
    }
    return nullptr;
}

Node* Node::getChildByName(const std::string& name) const {
    const size_t hash = std::hash<std::string>{}(name);
    for (Node* child : _children) {
        if (child->_hashOfName == hash && child->_name == name) return child;
    }
    return nullptr;
}

Node* Node::getChildByNameRecursive(const std::string& name) const {
    const size_t hash = std::hash<std::string>{}(name);
    for (Node* child : _children) {
        if (child->_hashOfName == hash && child->_name == name) return child;
        if (Node* found = child->getChildByNameRecursive(name)) return found;
    }
    return nullptr;
}

using Found = std::function<bool(Node*)>;

/// Each level has a pattern of its own. True when the callback asked to stop.
static bool enumerateLevels(const Node* node, const std::vector<std::regex>& levels, size_t level, const Found& found) {
    const Vector<Node*> children = node->getChildren();  // The callback may change them.
    for (Node* child : children) {
        if (!std::regex_match(child->getName(), levels[level])) continue;
        const bool last = level + 1 == levels.size();
        if (last ? found(child) : enumerateLevels(child, levels, level + 1, found)) return true;
    }
    return false;
}

static bool enumerateEverywhere(const Node* node, const std::vector<std::regex>& levels, const Found& found) {
    if (enumerateLevels(node, levels, 0, found)) return true;
    const Vector<Node*> children = node->getChildren();
    return std::any_of(children.begin(), children.end(),
                       [&](Node* child) { return enumerateEverywhere(child, levels, found); });
}

void Node::enumerateChildren(const std::string& pattern, const Found& callback) const {
    std::string levels = pattern;
    bool everywhere = false;
    if (pattern.size() >= 3) {
        if (levels.compare(0, 2, "//") == 0) {
            everywhere = true;
            levels.erase(0, 2);
        }
        if (levels.size() >= 4 && levels.compare(levels.size() - 3, 3, "/..") == 0) {
            levels = "[[:alnum:]]+/" + levels.substr(0, levels.size() - 3);
        }
    }
    std::vector<std::regex> expressions;
    try {
        for (size_t start = 0, end = 0; end != std::string::npos; start = end + 1) {
            end = levels.find('/', start);
            expressions.emplace_back(levels.substr(start, end - start));
        }
    } catch (const std::regex_error& error) {
        log("Warning: enumerateChildren can't read the pattern \"%s\": %s", pattern.c_str(), error.what());
        return;
    }
    if (everywhere) {
        enumerateEverywhere(this, expressions, callback);
    } else {
        enumerateLevels(this, expressions, 0, callback);
    }
}

Scene* Node::getScene() const {
    if (!_parent) return nullptr;
    Node* top = _parent;
    while (top->_parent) top = top->_parent;
    return dynamic_cast<Scene*>(top);
}

// --- The visit ---

void Node::draw(Renderer*, const Mat4&, uint32_t) {}

void Node::draw() {
    draw(_director->getRenderer(), _modelViewTransform, FLAGS_TRANSFORM_DIRTY);
}

void Node::visit() {
    // Here it stands alone: what clips it in the scene doesn't count, and its own commands are left to the scene.
    const bool clipped = _parent && _parent->hasClipRect();
    if (clipped) resetClipRect();
    Renderer* renderer = _director->getRenderer();
    const bool wasTransient = renderer->isTransientMode();
    renderer->setTransientMode(true);
    visit(renderer, _director->getMatrix(Director::MATRIX_STACK_MODELVIEW), FLAGS_TRANSFORM_DIRTY);
    renderer->setTransientMode(wasTransient);
    // The scene will visit it under its parent again.
    if (clipped) setClipRect(_parent->getClipRect());
    _transformUpdated = true;
}

void Node::resolveNormalizedPosition(uint32_t parentFlags) {
    if (!(parentFlags & FLAGS_CONTENT_SIZE_DIRTY) && !_normalizedPositionDirty) return;
    _normalizedPositionDirty = false;
    if (!_parent) return;
    const Size& size = _parent->getContentSize();
    _position = {_normalizedPosition.x * size.width, _normalizedPosition.y * size.height};
    markTransformDirty();
}

uint32_t Node::processParentFlags(const Mat4& parentTransform, uint32_t parentFlags) {
    if (_usingNormalizedPosition) resolveNormalizedPosition(parentFlags);
    uint32_t flags = parentFlags;
    if (_transformUpdated) flags |= FLAGS_TRANSFORM_DIRTY;
    if (_contentSizeDirty) flags |= FLAGS_CONTENT_SIZE_DIRTY;
    if (flags & FLAGS_DIRTY_MASK) {
        Mat4::multiply(parentTransform, getNodeToParentTransform(), &_modelViewTransform);
        _transformUpdated = _contentSizeDirty = false;
    }
    return flags;
}

bool Node::isVisitableByVisitingCamera() const {
    const Camera* camera = Camera::getVisitingCamera();
    return !camera || (_cameraMask & camera->getCameraFlag());
}

void Node::updateCameraDepthKey(uint32_t flags) {
    if (flags & FLAGS_DEPTH_KEY_TO_CHILDREN) {
        for (Node* child : _children) child->setCameraDepthKey(_cameraDepthKey, false);
    } else if (const Camera* camera = Camera::getVisitingCamera()) {
        _cameraDepthKey = camera->getViewDepthKey(_modelViewTransform);
    }
}

bool Node::visitCameraStep(uint32_t& flags, bool& onCamera) {
    onCamera = isVisitableByVisitingCamera();
    if (!onCamera) {
        if (flags & FLAGS_DIRTY_MASK) _missedTransformUpdate = true;
        // What casts a shadow may lie anywhere below: it needs no bit of the light's camera.
        return !_stopVisitTreeOnDifferentCamera || _director->getRenderer()->renderingGlobalEffects;
    }
    if (_missedTransformUpdate) {
        // The subtree skipped a change while another camera was visiting.
        flags |= FLAGS_DIRTY_MASK;
        _missedTransformUpdate = false;
    }
    const bool keepsDepthKeys = flags & (FLAGS_DEPTH_KEY_OWN | FLAGS_DEPTH_KEY_TO_CHILDREN);
    if (keepsDepthKeys && (flags & (FLAGS_DIRTY_MASK | FLAGS_CAMERA_CHANGED))) updateCameraDepthKey(flags);
    return true;
}

void Node::visitChildren(Renderer* renderer, uint32_t flags, bool drawSelf) {
    if (_children.empty()) {
        if (drawSelf) draw(renderer, _modelViewTransform, flags);
        return;
    }
    sortAllChildren();
    // By index: a child's visit may add a sibling.
    ssize_t i = 0;
    for (; i < _children.size() && _children.at(i)->_localZOrder < 0; ++i) {
        _children.at(i)->visit(renderer, _modelViewTransform, flags);
    }
    if (drawSelf) draw(renderer, _modelViewTransform, flags);
    for (; i < _children.size(); ++i) _children.at(i)->visit(renderer, _modelViewTransform, flags);
}

void Node::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!_visible) return;
    uint32_t flags = processParentFlags(parentTransform, parentFlags);
    if (flags & FLAGS_DIRTY_MASK) updateClipRectVisibility();
    bool onCamera = false;
    if (!visitCameraStep(flags, onCamera)) return;
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    visitChildren(renderer, flags, onCamera && _insideClipRect);
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

uint32_t Node::takeDirtyFlags() {
    if (!_visible) return 0;
    const uint32_t flags =
        (_contentSizeDirty ? FLAGS_CONTENT_SIZE_DIRTY : 0u) | (_transformUpdated ? FLAGS_TRANSFORM_DIRTY : 0u);
    _contentSizeDirty = _transformUpdated = false;
    return flags;
}

// --- Clip rectangle ---

void Node::setClipRect(const Rect& rect) {
    _clipRect = rect;
    _hasClipRect = true;
    for (Node* child : _children) child->setClipRect(rect);
}

void Node::resetClipRect() {
    _clipRect = Rect();
    _hasClipRect = false;
    for (Node* child : _children) child->resetClipRect();
}

void Node::updateClipRectVisibility() {
    _insideClipRect = true;
    if (!_hasClipRect) return;
    const bool isEmpty = _clipRect.size.equals(Size::ZERO);
    _insideClipRect = !isEmpty && (!_parent || _clipRect.intersectsRect(getViewBoundingBox()));
}

Rect Node::getVisibleRect() {
    if (!_parent) return getBoundingBox();
    if (!_hasClipRect) {
        if (!_parent->_hasClipRect) return getBoundingBox();
        setClipRect(_parent->getClipRect());
    }
    const Rect clip = getClipRect();
    if (clip.size.equals(Size::ZERO)) return {getBoundingBox().origin, Size::ZERO};
    const Rect shown = getViewBoundingBox().intersection(clip);
    const Vec2 low = _parent->convertToNodeSpace(shown.origin);
    const Vec2 high =
        _parent->convertToNodeSpace({shown.origin.x + shown.size.width, shown.origin.y + shown.size.height});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace engine

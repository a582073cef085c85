#include "ui/ScrollLayer.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "actions/ActionEase.h"
#include "actions/CallFunc.h"
#include "actions/DelayTime.h"
#include "actions/MoveBy.h"
#include "actions/Sequence.h"
#include "base/autoreleased.h"
#include "drawing/DrawPrimitives.h"
#include "scene/Director.h"

namespace engine::extension {

static constexpr float slideSeconds = 0.3f;
static constexpr float dotSize = 6, dotDistance = 16;
static constexpr int slideTag = INT_MIN;  // One that scripts won't give their own actions.

ScrollLayer::ScrollLayer() {
    // Like any layer, it is placed by its corner, and turned and scaled about its middle.
    _ignoreAnchorPointForPosition = true;
    Node::setAnchorPoint({0.5f, 0.5f});
    setTouchMode(TOUCHES_ONE_BY_ONE);
}

ScrollLayer* ScrollLayer::create() {
    return autoreleased(new ScrollLayer, &ScrollLayer::init);
}

ScrollLayer* ScrollLayer::create(const std::vector<Node*>& pages, int pageOffset, bool vertical) {
    ScrollLayer* layer = create();
    layer->_claimsWithoutArea = true;
    return layer->initWithLayers(pages, pageOffset, vertical) ? layer : nullptr;
}

bool ScrollLayer::initWithLayers(const std::vector<Node*>& newPages, int pageOffset, bool vertical) {
    if (std::ranges::count(newPages, nullptr) > 0) return false;
    const Pages kept(newPages.begin(), newPages.end());  // Some may be pages already.
    removeAllLayers();
    _initialised = _animated = _showsIndicator = true;
    _vertical = vertical;
    _pageOffset = pageOffset;
    _current = 0;
    _lengthToSlide = 30;
    _lengthToChangePage = 100;
    for (Node* page : kept) {
        if (!canAddChild(page)) continue;
        addChild(page, page->getLocalZOrder(), static_cast<int>(_pages.size()));
        _pages.emplace_back(page);
    }
    setContentSize(_director->getWinSize());
    setTouchEnabled(true);
    return true;
}

// --- Pages ---

/// Moves add up: a slide that went on would carry the page past this place.
static void put(Node& page, const Vec2& place) {
    page.stopActionByTag(slideTag);
    page.setPosition(place);
}

ScrollLayer::Pages& ScrollLayer::pages() {
    std::erase_if(_pages, [this](const Node* page) { return page->getParent() != this; });
    return _pages;
}

Node* ScrollLayer::getLayer(int index) {
    return index >= 0 && index < getTotalLayer() ? _pages[index].get() : nullptr;
}

void ScrollLayer::insertLayerAtIndex(Node* page, int index) {
    if (!_initialised || index < 0 || index > getTotalLayer() || !canAddChild(page)) return;
    _pages.emplace(_pages.begin() + index, page);
    addChild(page);
    updatePages();
}

void ScrollLayer::removeLayer(Node* page) {
    if (!page || std::ranges::count(pages(), page, &RefPtr<Node>::get) == 0) return;
    removeChild(page, true);
    updatePages();
}

void ScrollLayer::removeAllLayers() {
    for (Node* page : std::exchange(_pages, {})) {
        if (page->getParent() == this) removeChild(page, true);
    }
}

void ScrollLayer::updatePages() {
    if (pages().empty()) return;
    if (!getLayer(_current)) _current = 0;
    placePages();
}

void ScrollLayer::setContentSize(const Size& size) {
    ScissorNode::setContentSize(size);
    const auto offset = static_cast<float>(_pageOffset);
    _pageSize = {std::trunc(size.width - (_vertical ? 0 : offset)), std::trunc(size.height - (_vertical ? offset : 0))};
    const Vec2 step = _vertical ? Vec2(0, _pageSize.height) : Vec2(_pageSize.width, 0);
    for (size_t i = 0; i < pages().size(); ++i) put(*_pages[i], step * static_cast<float>(i));
}

// --- Moving them ---

Vec2 ScrollLayer::placeOf(size_t page, float dragged) const {
    const float ahead = static_cast<float>(page) - static_cast<float>(_current);
    return _vertical ? Vec2(0, dragged - ahead * _pageSize.height) : Vec2(dragged + ahead * _pageSize.width, 0);
}

void ScrollLayer::placePages(float dragged) {
    for (size_t i = 0; i < pages().size(); ++i) put(*_pages[i], placeOf(i, dragged));
}

static void runSlide(Node& node, Action* action) {
    action->setTag(slideTag);
    node.runAction(action);
}

void ScrollLayer::slidePages(bool notify) {
    // A copy: ending a page's actions may run scripts.
    const Pages present = pages();
    for (size_t i = 0; i < present.size(); ++i) {
        present[i]->stopAllActions();
        runSlide(*present[i], EaseSineOut::create(MoveTo::create(slideSeconds, placeOf(i))));
    }
    // The layer waits for the end itself: any of its pages may be gone by then.
    stopActionByTag(slideTag);
    if (!notify) return;
    const auto tellEnd = [this] { ScriptCallback(_onScrollEnd).call("()"); };
    runSlide(*this, Sequence::create({DelayTime::create(slideSeconds), CallFunc::create(tellEnd)}));
}

void ScrollLayer::setCurrentLayer(int index, bool notify) {
    if (!_initialised) return;
    const RefPtr<ScrollLayer> kept = this;
    _current = std::clamp(index, INT_MIN + 1, INT_MAX - 1);
    notify = notify && !pages().empty();
    if (notify) ScriptCallback(_onScrollStart).call("()");
    if (_animated) return slidePages(notify);
    placePages();
    if (notify) ScriptCallback(_onScrollEnd).call("()");
}

// --- Touches ---

float ScrollLayer::alongAxis(const Touch* touch) const {
    const Vec2 point = convertTouchToNodeSpace(touch);
    return _vertical ? point.y : point.x;
}

bool ScrollLayer::onTouchBegan(Touch* touch, Event* event) {
    const RefPtr<ScrollLayer> kept = this;
    _swipeStart = std::trunc(alongAxis(touch));
    _sliding = false;
    const bool scriptClaims = ScissorNode::onTouchBegan(touch, event);
    if (_touchArea.equals(Rect::ZERO)) return scriptClaims || _claimsWithoutArea;
    return !scriptClaims && _touchArea.containsPoint(convertTouchToNodeSpace(touch));
}

void ScrollLayer::onTouchMoved(Touch* touch, Event* event) {
    const RefPtr<ScrollLayer> kept = this;
    const float place = alongAxis(touch);
    if (!_sliding && std::abs(place - _swipeStart) >= static_cast<float>(_lengthToSlide)) {
        _sliding = true;
        _swipeStart = std::trunc(place);
        ScriptCallback(_onScrollStart).call("()");
    }
    if (_sliding) placePages(place - _swipeStart);
    ScissorNode::onTouchMoved(touch, event);
}

void ScrollLayer::onTouchEnded(Touch* touch, Event* event) {
    const RefPtr<ScrollLayer> kept = this;
    const float dragged = std::trunc(alongAxis(touch)) - _swipeStart;
    const float forwards = _vertical ? dragged : -dragged;
    const auto enough = static_cast<float>(_lengthToChangePage);
    const int step = forwards > enough && _current < getTotalLayer() - 1 ? 1
                     : forwards < -enough && _current > 0                ? -1
                                                                         : 0;
    setCurrentLayer(_current + step, true);
    ScissorNode::onTouchEnded(touch, event);
}

// --- The dots ---

void ScrollLayer::draw(Renderer* renderer, const Mat4& transform, uint32_t) {
    if (!_showsIndicator || pages().empty()) return;
    NodeGroup::addStep(*renderer, *this, _indicatorCommand, NodeGroup::lastOrder - 1,
                       [this, transform] { drawIndicator(transform); });
}

void ScrollLayer::drawIndicator(const Mat4& transform) const {
    std::vector<Vec2> dots(_pages.size());
    for (size_t i = 0; i < dots.size(); ++i) {
        const float fromMiddle = static_cast<float>(i) - static_cast<float>(dots.size() - 1) / 2;
        dots[i] = {_contentSize.width / 2 + fromMiddle * dotDistance, std::ceil(_contentSize.height / 8)};
    }
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW, transform);
    DrawPrimitives::setPointSize(dotSize);
    DrawPrimitives::setDrawColor4B(150, 150, 150, 255);
    DrawPrimitives::drawPoints(dots);
    DrawPrimitives::setDrawColor4B(255, 255, 255, 255);
    if (_current >= 0 && _current < std::ssize(dots)) DrawPrimitives::drawPoint(dots[_current]);
    DrawPrimitives::setPointSize(1);
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

}  // namespace engine::extension

#pragma once

#include <vector>

#include "drawing/ScissorNode.h"
#include "script/ScriptCallback.h"

namespace engine::extension {

/// A row or column of pages that follow the mouse and snap into place, cut off at the layer's bounds. Pages are counted
/// from 0; one that leaves the layer's children is no page any more.
class ScrollLayer : public ScissorNode {
public:
    /// Without pages, and deaf to the operations on them until initWithLayers.
    static ScrollLayer* create();
    /// This one claims every touch while it has no touch area.
    static ScrollLayer* create(const std::vector<Node*>& pages, int pageOffset, bool vertical);
    /// Pages are shorter than the window by `pageOffset`, so that as much of the next one shows.
    bool initWithLayers(const std::vector<Node*>& pages, int pageOffset, bool vertical);

    // --- Pages ---
    void addLayer(Node* page) { insertLayerAtIndex(page, getTotalLayer()); }
    void insertLayerAtIndex(Node* page, int index);
    void removeLayer(Node* page);
    void removeLayerAtIndex(int index) { removeLayer(getLayer(index)); }
    void removeAllLayers();
    Node* getLayer(int index);
    int getTotalLayer() { return static_cast<int>(pages().size()); }

    /// It may lie outside the pages. -1 before initWithLayers.
    int getCurrentLayer() const { return _current; }
    /// With `notify` the script hears of the start and the end.
    void setCurrentLayer(int index, bool notify);
    void moveToNextPage() { setCurrentLayer(_current + 1, true); }
    void moveToPreviousPage() { setCurrentLayer(_current - 1, true); }

    // --- Settings ---
    void setContentSize(const Size& size) override;
    /// Where a drag may begin, in the layer's space. Without one the script's "OnTouchBegan" decides.
    void setTouchArea(const Rect& area) { _touchArea = area; }
    void setMinimumTouchLengthToSlide(int length) { _lengthToSlide = length; }
    void setMinimumTouchLengthToChangePage(int length) { _lengthToChangePage = length; }
    void setShowPagesIndicator(bool show) { _showsIndicator = show; }
    bool isAnimated() const { return _animated; }
    void setAnimated(bool animated) { _animated = animated; }
    void setScrollStartCallback(ScriptCallback callback) { _onScrollStart = std::move(callback); }
    void setScrollEndCallback(ScriptCallback callback) { _onScrollEnd = std::move(callback); }

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

private:
    using Pages = std::vector<RefPtr<Node>>;

    ScrollLayer();
    Pages& pages();
    void updatePages();
    /// Of a page while the current one is shown: later ones lie to the right, or below.
    Vec2 placeOf(size_t page, float dragged = 0) const;
    void placePages(float dragged = 0);
    void slidePages(bool notify);
    float alongAxis(const Touch* touch) const;
    void drawIndicator(const Mat4& transform) const;

    Pages _pages;
    bool _initialised = false;
    bool _vertical = false;
    int _pageOffset = 0;
    Size _pageSize;
    int _current = -1;
    bool _animated = false;
    bool _showsIndicator = false;
    ScriptCallback _onScrollStart, _onScrollEnd;

    Rect _touchArea;
    bool _claimsWithoutArea = false;
    int _lengthToSlide = 0;
    int _lengthToChangePage = 0;
    float _swipeStart = 0;
    bool _sliding = false;
    CustomCommand _indicatorCommand;
};

}  // namespace engine::extension

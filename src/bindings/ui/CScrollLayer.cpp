#include "base/log.h"
#include "script/ScriptType.h"
#include "ui/ScrollLayer.h"

namespace engine {

extern ScriptType cNode;

using extension::ScrollLayer;

/// False for a list with anything but nodes in it.
static bool initWithLayers(ScrollLayer& layer, PyObject* list, int pageOffset, bool vertical) {
    std::vector<Node*> pages;
    ArgumentCursor cursor{&list, &list + 1, nullptr};
    if (Argument<std::vector<Node*>>::read(cursor, pages)) return layer.initWithLayers(pages, pageOffset, vertical);
    PyErr_Clear();
    return false;
}

template <FixedText Name, void (ScrollLayer::*Setter)(ScriptCallback)>
static void setScrollCallback(ScrollLayer& layer, PyObject* callable) {
    if (PyCallable_Check(callable)) return (layer.*Setter)(ScriptCallback(callable));
    log("Can't call %s!!", Name.text);
}

template <FixedText Name, auto Function>
static constexpr ScriptMethod scrollMethod = method<"ScrollLayer", Name, Function>(Name.text);

static constexpr ScriptMethod scrollLayerMethods[] = {
    // Pages.
    scrollMethod<"InitWithLayers(pages, offset)",
                 [](ScrollLayer& layer, PyObject* pages, int offset) {
                     return initWithLayers(layer, pages, offset, false);
                 }>,
    method<"ScrollLayer", "InitWithLayers", initWithLayers>("InitWithLayersAndOrient(pages, offset, vertical)"),
    scrollMethod<"AddLayer(page)", [](ScrollLayer& layer, Node* page) { layer.addLayer(page); }>,
    scrollMethod<"InsertLayerAtIndex(page, index)",
                 [](ScrollLayer& layer, Node* page, int index) { layer.insertLayerAtIndex(page, index); }>,
    scrollMethod<"RemoveLayer(page)", [](ScrollLayer& layer, Node* page) { layer.removeLayer(page); }>,
    scrollMethod<"RemoveLayerAtIndex(index)", [](ScrollLayer& layer, int index) { layer.removeLayerAtIndex(index); }>,
    method<"ScrollLayer", "removeAllLayers", [](ScrollLayer& layer) { layer.removeAllLayers(); }>("RemoveAllLayers"),
    scrollMethod<"GetLayer(index)", [](ScrollLayer& layer, int index) { return layer.getLayer(index); }>,
    method<"ScrollLayer", "getTotalLayer", [](ScrollLayer& layer) { return layer.getTotalLayer(); }>("GetTotalLayer"),
    scrollMethod<"SetCurrentLayer(index, notify)",
                 [](ScrollLayer& layer, int index, bool notify) { layer.setCurrentLayer(index, notify); }>,
    method<"ScrollLayer", "getCurrentLayer", [](ScrollLayer& layer) { return layer.getCurrentLayer(); }>(
        "GetCurrentLayer"),

    // Settings.
    scrollMethod<"SetShowPagesIndicator(shown)",
                 [](ScrollLayer& layer, bool show) { layer.setShowPagesIndicator(show); }>,
    scrollMethod<"SetMinimumTouchLengthToSlide(length)",
                 [](ScrollLayer& layer, int length) { layer.setMinimumTouchLengthToSlide(length); }>,
    scrollMethod<"SetMinimumTouchLengthToChangePage(length)",
                 [](ScrollLayer& layer, int length) { layer.setMinimumTouchLengthToChangePage(length); }>,
    scrollMethod<"SetIsAction(animated)", [](ScrollLayer& layer, bool animated) { layer.setAnimated(animated); }>,
    method<"ScrollLayer", "getIsAction", [](ScrollLayer& layer) { return layer.isAnimated(); }>("GetIsAction"),
    scrollMethod<"SetScrollSize(width, height)", [](ScrollLayer& layer, Size size) { layer.setContentSize(size); }>,
    scrollMethod<"SetScrollPosition(x, y)", [](ScrollLayer& layer, Vec2 position) { layer.setPosition(position); }>,
    scrollMethod<"SetTouchArea(x, y, width, height)", [](ScrollLayer& layer, Rect area) { layer.setTouchArea(area); }>,
    scrollMethod<"SetScrollStartCallback(callback)",
                 setScrollCallback<"SetScrollStartCallback", &ScrollLayer::setScrollStartCallback>>,
    scrollMethod<"SetScrollEndCallback(callback)",
                 setScrollCallback<"SetScrollEndCallback", &ScrollLayer::setScrollEndCallback>>,
};

extern ScriptType cScrollLayer;
ScriptType cScrollLayer{
    .name = "CScrollLayer",
    .wraps = &scriptTypeOf<ScrollLayer>,
    .methods = scrollLayerMethods,
    .ancestor = &cNode,
    .creator = creator<[] { return ScrollLayer::create(); }>(),
};

}  // namespace engine

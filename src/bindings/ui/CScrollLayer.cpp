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
    scrollMethod<"InitWithLayers", [](ScrollLayer& layer, PyObject* pages,
                                      int offset) { return initWithLayers(layer, pages, offset, false); }>,
    method<"ScrollLayer", "InitWithLayers", initWithLayers>("InitWithLayersAndOrient"),
    scrollMethod<"AddLayer", [](ScrollLayer& layer, Node* page) { layer.addLayer(page); }>,
    scrollMethod<"InsertLayerAtIndex",
                 [](ScrollLayer& layer, Node* page, int index) { layer.insertLayerAtIndex(page, index); }>,
    scrollMethod<"RemoveLayer", [](ScrollLayer& layer, Node* page) { layer.removeLayer(page); }>,
    scrollMethod<"RemoveLayerAtIndex", [](ScrollLayer& layer, int index) { layer.removeLayerAtIndex(index); }>,
    method<"ScrollLayer", "removeAllLayers", [](ScrollLayer& layer) { layer.removeAllLayers(); }>("RemoveAllLayers"),
    scrollMethod<"GetLayer", [](ScrollLayer& layer, int index) { return layer.getLayer(index); }>,
    method<"ScrollLayer", "getTotalLayer", [](ScrollLayer& layer) { return layer.getTotalLayer(); }>("GetTotalLayer"),
    scrollMethod<"SetCurrentLayer",
                 [](ScrollLayer& layer, int index, bool notify) { layer.setCurrentLayer(index, notify); }>,
    method<"ScrollLayer", "getCurrentLayer", [](ScrollLayer& layer) { return layer.getCurrentLayer(); }>(
        "GetCurrentLayer"),

    // Settings.
    scrollMethod<"SetShowPagesIndicator", [](ScrollLayer& layer, bool show) { layer.setShowPagesIndicator(show); }>,
    scrollMethod<"SetMinimumTouchLengthToSlide",
                 [](ScrollLayer& layer, int length) { layer.setMinimumTouchLengthToSlide(length); }>,
    scrollMethod<"SetMinimumTouchLengthToChangePage",
                 [](ScrollLayer& layer, int length) { layer.setMinimumTouchLengthToChangePage(length); }>,
    scrollMethod<"SetIsAction", [](ScrollLayer& layer, bool animated) { layer.setAnimated(animated); }>,
    method<"ScrollLayer", "getIsAction", [](ScrollLayer& layer) { return layer.isAnimated(); }>("GetIsAction"),
    scrollMethod<"SetScrollSize", [](ScrollLayer& layer, Size size) { layer.setContentSize(size); }>,
    scrollMethod<"SetScrollPosition", [](ScrollLayer& layer, Vec2 position) { layer.setPosition(position); }>,
    scrollMethod<"SetTouchArea", [](ScrollLayer& layer, Rect area) { layer.setTouchArea(area); }>,
    scrollMethod<"SetScrollStartCallback",
                 setScrollCallback<"SetScrollStartCallback", &ScrollLayer::setScrollStartCallback>>,
    scrollMethod<"SetScrollEndCallback", setScrollCallback<"SetScrollEndCallback", &ScrollLayer::setScrollEndCallback>>,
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

#include "bindings/services/serviceBindings.h"
#include "services/devices/AppViewManager.h"

namespace engine {

using Length = Opt<float>;

template <FixedText Name, typename... Parameters>
static constexpr ScriptMethod idle = idleMethod<"AppViewManager", Name, Parameters...>();

/// One whose last arguments say where something lies.
template <FixedText Name, typename... Parameters>
static constexpr ScriptMethod placing =
    idleMethod<"AppViewManager", Name, Parameters..., Length, Length, Length, Length>(Name.text, "originX", "originY",
                                                                                      "designWidth", "designHeight");

static constexpr ScriptMethod appViewMethods[] = {
    function<AppViewManager::getInstance>("GetInstance"),
    idle<"Destroy">,
    idleMethod<"AppViewManager", "OpenMap", Length, Length, Length, Length, Opt<const char*>>(
        "OpenMap", "originX", "originY", "designWidth", "designHeight", "mapFilePath"),
    idle<"ResetMapFrame(originX, originY, designWidth, designHeight)", float, float, float, float>,
    idle<"OpenVideoView">,
    idle<"CloseMap">,
    idle<"CloseVideo">,
    idle<"AddAnnotation(slot, x, y, text, file)", int, float, float, const char*, const char*>,
    idle<"AddAnnotationWithRenderTexture(slot, x, y, text, renderTexture)", int, float, float, const char*, PyObject*>,
    idleMethod<"AppViewManager", "RemoveAnnotationBySlot", int>("RemoveAnnotation(slot)"),
    idle<"RemoveAnnotations">,
    placing<"AddImage(slot, file)", int, const char*>,
    idle<"RemoveImage(slot)", int>,
    placing<"AddDialog(file)", const char*>,
    placing<"AddDialogWithRenderTexture(renderTexture)", PyObject*>,
    idle<"RemoveDialog">,
    placing<"AddBtn(slot, file)", int, const char*>,
    placing<"AddBtnWithRenderTexture(slot, renderTexture)", int, PyObject*>,
    placing<"AddBtnToDialog(slot, file)", int, const char*>,
    placing<"AddBtnToDialogWithRenderTexture(slot, renderTexture)", int, PyObject*>,
    idle<"RemoveBtn(slot)", int>,
    idle<"SetMapViewCallback(callback)", PyObject*>,
    idle<"SetButtonCallback(callback)", PyObject*>,
    method<"AppViewManager", "ConvertPointToCoordinate",
           [](AppViewManager&, float x, float y) { return std::tuple(x, y); }>("ConvertPointToCoordinate(x, y)"),
    idleMethod<"AppViewManager", "AddUILayout", Opt<const char*>>("AddUILayout", "bgImgPath"),
    idle<"RemoveUILayout">,
    method<"AppViewManager", "GetUserLocation", [](AppViewManager&) { return std::tuple(0.0f, 0.0f); }>(
        "GetUserLocation"),
    idle<"GetUserLocationInfo(callback)", PyObject*>,
    method<"AppViewManager", "GetScalePerPixel", [](AppViewManager&) { return 0.0f; }>("GetScalePerPixel"),
    idle<"BackToUserLocation">,
    idle<"SetShowMyLocation(shown)", bool>,
    idle<"SetShowCompassControl(shown)", bool>,
    idle<"SetShowScaleControl(shown)", bool>,
    idleMethod<"AppViewManager", "SetShowZoomControl", bool, Opt<int>>("SetShowZoomControl(shown)", "pos"),
    idle<"SetShowMyLocationControlButton(shown)", bool>,
    idle<"SetLogoPos(position)", int>,
    idle<"SetShowMapView(shown)", bool>,
    idle<"SetZoomGesturesEnabled(enabled)", bool>,
    idle<"SetScrollGesturesEnabled(enabled)", bool>,
    idle<"SetRotateGesturesEnabled(enabled)", bool>,
    idle<"SetTiltGesturesEnabled(enabled)", bool>,
    idle<"SetZoomLevel(level)", int>,
    idle<"SetCenterCoordinate(x, y)", float, float>,
    idle<"SetMinAndMaxZoomLevel(minimum, maximum)", float, float>,
};

ScriptType cAppViewManager{
    .name = "CAppViewManager",
    .wraps = &scriptTypeOf<AppViewManager>,
    .methods = appViewMethods,
};

}  // namespace engine

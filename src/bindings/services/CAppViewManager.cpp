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
    idle<"ResetMapFrame", float, float, float, float>,
    idle<"OpenVideoView">,
    idle<"CloseMap">,
    idle<"CloseVideo">,
    idle<"AddAnnotation", int, float, float, const char*, const char*>,
    idle<"AddAnnotationWithRenderTexture", int, float, float, const char*, PyObject*>,
    idleMethod<"AppViewManager", "RemoveAnnotationBySlot", int>("RemoveAnnotation"),
    idle<"RemoveAnnotations">,
    placing<"AddImage", int, const char*>,
    idle<"RemoveImage", int>,
    placing<"AddDialog", const char*>,
    placing<"AddDialogWithRenderTexture", PyObject*>,
    idle<"RemoveDialog">,
    placing<"AddBtn", int, const char*>,
    placing<"AddBtnWithRenderTexture", int, PyObject*>,
    placing<"AddBtnToDialog", int, const char*>,
    placing<"AddBtnToDialogWithRenderTexture", int, PyObject*>,
    idle<"RemoveBtn", int>,
    idle<"SetMapViewCallback", PyObject*>,
    idle<"SetButtonCallback", PyObject*>,
    method<"AppViewManager", "ConvertPointToCoordinate",
           [](AppViewManager&, float x, float y) { return std::tuple(x, y); }>("ConvertPointToCoordinate"),
    idleMethod<"AppViewManager", "AddUILayout", Opt<const char*>>("AddUILayout", "bgImgPath"),
    idle<"RemoveUILayout">,
    method<"AppViewManager", "GetUserLocation", [](AppViewManager&) { return std::tuple(0.0f, 0.0f); }>(
        "GetUserLocation"),
    idle<"GetUserLocationInfo", PyObject*>,
    method<"AppViewManager", "GetScalePerPixel", [](AppViewManager&) { return 0.0f; }>("GetScalePerPixel"),
    idle<"BackToUserLocation">,
    idle<"SetShowMyLocation", bool>,
    idle<"SetShowCompassControl", bool>,
    idle<"SetShowScaleControl", bool>,
    idleMethod<"AppViewManager", "SetShowZoomControl", bool, Opt<int>>("SetShowZoomControl", "pos"),
    idle<"SetShowMyLocationControlButton", bool>,
    idle<"SetLogoPos", int>,
    idle<"SetShowMapView", bool>,
    idle<"SetZoomGesturesEnabled", bool>,
    idle<"SetScrollGesturesEnabled", bool>,
    idle<"SetRotateGesturesEnabled", bool>,
    idle<"SetTiltGesturesEnabled", bool>,
    idle<"SetZoomLevel", int>,
    idle<"SetCenterCoordinate", float, float>,
    idle<"SetMinAndMaxZoomLevel", float, float>,
};

ScriptType cAppViewManager{
    .name = "CAppViewManager",
    .wraps = &scriptTypeOf<AppViewManager>,
    .methods = appViewMethods,
};

}  // namespace engine

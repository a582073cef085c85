#include "drawing/LayerGradient.h"
#include "scene/Director.h"
#include "script/ScriptType.h"
#include "script/scriptErrors.h"

namespace engine {

extern ScriptType cNode;

extern ScriptType cLayer;
ScriptType cLayer{
    .name = "CLayer",
    .wraps = &scriptTypeOf<Layer>,
    .ancestor = &cNode,
    .creator = creator<[](AnyArguments) { return Layer::create(); }>(),
};

// --- CLayerColor ---

static LayerColor* createColor(const Color4B& color, float width, float height) {
    const Size& window = Director::getInstance()->getWinSize();
    return LayerColor::create(color, width < 0 ? window.width : width, height < 0 ? window.height : height);
}

static constexpr ScriptMethod colorMethods[] = {
    method<"LayerColor", "ChangeWidthAndHeight",
           [](LayerColor& layer, float width, float height) { layer.changeWidthAndHeight(width, height); }>(
        "ChangeWidthAndHeight(width, height)"),
    method<"LayerColor", "SetBlendFunc", [](LayerColor& layer, BlendFunc blend) { layer.setBlendFunc(blend); }>(
        "SetBlendFunc(source, destination)"),
    method<"LayerColor", "getBlendFunc", [](LayerColor& layer) { return layer.getBlendFunc(); }>("GetBlendFunc"),
};

extern ScriptType cLayerColor;
ScriptType cLayerColor{
    .name = "CLayerColor",
    .wraps = &scriptTypeOf<LayerColor>,
    .methods = colorMethods,
    .ancestor = &cNode,
    .creator = creator<[](Color4B color, Opt<float, -1.f> width, Opt<float, -1.f> height) {
        return createColor(color, width, height);
    }>("(red, green, blue, alpha)", "width", "height"),
    .creationError = "CLayerColor",
};

// --- CLayerGradient ---

static PyObject* refuseParams() {
    ReportPyError();
    PyErr_SetString(PyExc_Exception, "CLayerGradient");
    return nullptr;
}

/// "b" and "a" name both colours' parts, so the interpreter's own reader of keywords can't be used.
static PyObject* changeParams(PyObject* self, PyObject* arguments, PyObject* keywords) {
    auto* layer = static_cast<LayerGradient*>(PyWrapper::enter(self).object);
    if (!layer) return answerForDeadObject("LayerGradient", "ChangeParams", self);
    const Color3B start = layer->getStartColor(), end = layer->getEndColor();
    const Vec2 along = layer->getVector();
    double values[] = {double(start.r), double(start.g), double(start.b), double(layer->getStartOpacity()),
                       double(end.r),   double(end.g),   double(end.b),   double(layer->getEndOpacity()),
                       along.x,         along.y};
    static constexpr const char* names[] = {"r", "g", "b", "a", "r2", "g2", "b", "a", "vecX", "vecY"};
    const Py_ssize_t given = PyTuple_GET_SIZE(arguments);
    Py_ssize_t used = 0;
    for (Py_ssize_t i = 0; i < 10; ++i) {
        PyObject* item = keywords ? PyDict_GetItemString(keywords, names[i]) : nullptr;
        if (item && i != 6 && i != 7) ++used;
        if (i < given) item = PyTuple_GET_ITEM(arguments, i);
        if (item) values[i] = PyFloat_AsDouble(item);
        if (PyErr_Occurred()) return refuseParams();
    }
    if (given > 10 || (keywords && PyDict_Size(keywords) != used)) {
        PyErr_SetString(PyExc_TypeError, "ChangeParams takes r, g, b, a, r2, g2, b, a, vecX, vecY");
        return refuseParams();
    }
    const auto byte = [&](int i) { return static_cast<uint8_t>(static_cast<long>(values[i])); };
    if (const Color3B color(byte(0), byte(1), byte(2)); !(color == start)) layer->setStartColor(color);
    if (const Color3B color(byte(4), byte(5), byte(6)); !(color == end)) layer->setEndColor(color);
    if (byte(3) != layer->getStartOpacity()) layer->setStartOpacity(byte(3));
    if (byte(7) != layer->getEndOpacity()) layer->setEndOpacity(byte(7));
    const Vec2 vector(static_cast<float>(values[8]), static_cast<float>(values[9]));
    if (!(vector == Vec2::ZERO) && !vector.equals(along)) layer->setVector(vector);
    Py_RETURN_NONE;
}

static constexpr ScriptMethod gradientMethods[] = {
    plainMethod("ChangeParams(r=, g=, b=, a=, r2=, g2=, b=, a=, vecX=, vecY=)", changeParams),
};

extern ScriptType cLayerGradient;
ScriptType cLayerGradient{
    .name = "CLayerGradient",
    .wraps = &scriptTypeOf<LayerGradient>,
    .methods = gradientMethods,
    .ancestor = &cLayerColor,
    .creator = creator<[](Color4B start, Color4B end, Opt<float, 0.f> x, Opt<float, -1.f> y) {
        const Vec2 along(x, y);
        return LayerGradient::create(start, end, along == Vec2::ZERO ? Vec2(0, -1) : along);
    }>("(startRed, startGreen, startBlue, startAlpha, endRed, endGreen, endBlue, endAlpha)", "vecX", "vecY"),
    .creationError = "CLayerGradient",
};

}  // namespace engine

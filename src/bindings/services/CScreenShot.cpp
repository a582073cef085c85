#include "actions/CallFunc.h"
#include "base/log.h"
#include "bindings/services/serviceBindings.h"
#include "renderer/textures/Texture2D.h"
#include "services/ScreenShot.h"

namespace engine {

using extension::ScreenShot;
using Scale = Opt<float, 1.0f>;
using Path = std::optional<std::string>;
using Quality = Opt<uint8_t, uint8_t{75}>;

static RefPtr<Texture2D> getTexture(ScreenShot&, Scale scale, const Path& path, Quality quality) {
    logError("WARNING:CScreenShot GetTexture() is deprecated, you should use GetTextureWithCallFunc() instead!");
    return ScreenShot::getTexture({scale, path.value_or(""), quality});
}

static void getTextureLater(ScreenShot& shot, PyObject* action, Scale scale, const Path& path, Quality quality) {
    const PyWrapper* wrapper = PyWrapper::from(action);
    auto* callback = wrapper ? dynamic_cast<CallFunc*>(wrapper->object) : nullptr;
    if (callback) shot.getTextureWithCallFunc(callback, {scale, path.value_or(""), quality});
}

/// The scale can be given by name only.
static PyObject* getCameraTexture(PyObject* self, PyObject* arguments, PyObject* keywords) {
    if (!PyWrapper::enter(self).object) return answerForDeadObject("ScreenShot", "GetCameraTexture", self);
    static const char* names[] = {"", "scale", nullptr};
    unsigned char index = 0;
    float scale = 1;
    if (!PyArg_ParseTuple(arguments, "B", &index) ||
        !PyArg_ParseTupleAndKeywords(arguments, keywords, "B|f", const_cast<char**>(names), &index, &scale)) {
        return nullptr;
    }
    if (index >= 16) Py_RETURN_NONE;
    return toScript(ScreenShot::getCameraTexture(1 << index, scale));
}

static constexpr ScriptMethod screenShotMethods[] = {
    method<"ScreenShot", "GetTexture", getTexture>("GetTexture", "scale", "outputPath", "saveQuality"),
    method<"ScreenShot", "GetTextureWithCallFunc", getTextureLater>("GetTextureWithCallFunc(callFunc)", "scale",
                                                                    "outputPath", "saveQuality"),
    plainMethod("GetCameraTexture(cameraIndex, scale=1.0)", getCameraTexture),
};

ScriptType cScreenShot{
    .name = "CScreenShot",
    .wraps = &scriptTypeOf<ScreenShot>,
    .methods = screenShotMethods,
    .creator = plainCreator<ScreenShot>,
};

}  // namespace engine

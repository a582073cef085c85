#include <memory>

#include "bindings/sys/sysFunctions.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/commands/CustomCommand.h"
#include "renderer/gl.h"
#include "scene/Director.h"

// GL's switches, set in the order of the frame's drawing.

namespace engine {

static void setCapability(unsigned capability, bool enabled) {
    if (capability == GL_BLEND) return GLStateCache::set(DrawSetting::BLEND, enabled);
    if (capability == GL_CULL_FACE) return GLStateCache::set(DrawSetting::CULL_FACE, enabled);
    if (capability == GL_DEPTH_TEST) return GLStateCache::set(DrawSetting::DEPTH_TEST, enabled);
    enabled ? glEnable(capability) : glDisable(capability);
}

/// When the frame's drawing comes to that order, not at once.
static void queueCapability(unsigned capability, bool enabled, float order) {
    Renderer& renderer = *gameDirector().getRenderer();
    auto command = std::make_unique<CustomCommand>();
    command->init(order);
    command->func = [=] { setCapability(capability, enabled); };
    renderer.addCommand(command.get());
    renderer.addTransientCommand(std::move(command), nullptr);
}

static constexpr ScriptMethod drawStateMethods[] = {
    function<[](unsigned capability, Opt<float> order) { queueCapability(capability, true, order); }>(
        "glEnable(capability)", "globalZ"),
    function<[](unsigned capability, Opt<float> order) { queueCapability(capability, false, order); }>(
        "glDisable(capability)", "globalZ"),
    function<[] { return glGetError(); }>("GetOpenGLErr"),
    function<[] { return reinterpret_cast<const char*>(glGetString(GL_VERSION)); }>("getGLVersion"),
};

std::span<const ScriptMethod> drawStateFunctions() {
    return drawStateMethods;
}

}  // namespace engine

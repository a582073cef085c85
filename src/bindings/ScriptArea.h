#pragma once

#include <span>

#include "script/ScriptMethod.h"

namespace engine {

struct ScriptType;

/// What one folder of bindings/ gives to scripts. The folder's area.cpp says it, so that a new type, function or module
/// needs no line outside its folder.
struct ScriptArea {
    /// All are made ready, so that the engine can wrap their objects; "C_object" takes those whose names it lists.
    std::span<ScriptType* const> types = {};
    /// Its share of the module "C_extend".
    std::span<const ScriptMethod> extendFunctions = {};
    /// Makes the modules that are the area's own. An error stays pending.
    void (*makeModules)() = nullptr;
};

ScriptArea rendererArea();
ScriptArea sceneArea();
ScriptArea spritesArea();
ScriptArea drawingArea();
ScriptArea particlesArea();
ScriptArea actionsArea();
ScriptArea textArea();
ScriptArea uiArea();
ScriptArea mapArea();
ScriptArea skeletonArea();
ScriptArea animationArea();
ScriptArea armatureArea();
ScriptArea modelArea();
ScriptArea effectArea();
ScriptArea particle3dArea();
ScriptArea networkArea();
ScriptArea audioArea();
ScriptArea voiceArea();
ScriptArea servicesArea();

inline constexpr ScriptArea (*scriptAreas[])() = {
    rendererArea,   sceneArea,   spritesArea,  drawingArea,   particlesArea, actionsArea, textArea,
    uiArea,         mapArea,     skeletonArea, animationArea, armatureArea,  modelArea,   effectArea,
    particle3dArea, networkArea, audioArea,    voiceArea,     servicesArea,
};

}  // namespace engine

#include "armature/Armature.h"
#include "renderer/programs/GLProgramState.h"
#include "script/ScriptType.h"

namespace engine {

using armature::Armature;
using armature::Bone;
/// Left out, the movement's own value counts.
using OrOwn = Opt<int, -1>;

extern ScriptType cNode;

static PyObject* getAnimationNameList(Armature& armature) {
    const auto* data = armature.getAnimation()->getAnimationData();
    if (!data) Py_RETURN_NONE;
    return toScript(data->movementNames);
}

static PyObject* getBoneNameList(Armature& armature) {
    if (!armature.getArmatureData()) Py_RETURN_NONE;
    return toScript(armature.getArmatureData()->boneNames);
}

static float getOriginalFPS(Armature& armature, const std::string& name) {
    const auto& player = *armature.getAnimation();
    const auto* movement = name.empty() ? player.getCurrentMovementData() : player.getMovement(name);
    return player.framesPerSecond * (movement ? movement->scale : 1);
}

static constexpr ScriptMethod armatureMethods[] = {
    method<"Armature", "InitWithName", [](Armature& armature, const char* name) { armature.init(name); }>(
        "InitWithName(name)"),
    method<"Armature", "getName", [](Armature& armature) { return armature.getName(); }>("GetName"),
    method<"Armature", "PlayAnimation",
           [](Armature& armature, const char* name, OrOwn durationTo, OrOwn loop) {
               return armature.getAnimation()->play(name, durationTo, loop);
           }>("PlayAnimation(name)", "durationTo", "Loop"),
    method<"Armature", "PlayAnimationWithIndex",
           [](Armature& armature, int index, OrOwn durationTo, OrOwn loop) {
               return armature.getAnimation()->playWithIndex(index, durationTo, loop);
           }>("PlayAnimationWithIndex(index)", "durationTo", "Loop"),
    method<"Armature", "PlayAnimationWithNamesList",
           [](Armature& armature, const std::vector<std::string>& names, OrOwn durationTo, Opt<bool> loop) {
               armature.getAnimation()->playWithNames(names, durationTo, loop);
           }>("PlayAnimationWithNamesList(names)", "durationTo", "Loop"),
    method<"Armature", "PlayAnimationWithIndexList",
           [](Armature& armature, const std::vector<int>& indexes, OrOwn durationTo, Opt<bool> loop) {
               armature.getAnimation()->playWithIndexes(indexes, durationTo, loop);
           }>("PlayAnimationWithIndexList(indexes)", "durationTo", "Loop"),
    method<"Armature", "GoToFrameIndexAndPlay",
           [](Armature& armature, int frame) { armature.getAnimation()->gotoAndPlay(frame); }>(
        "GoToFrameIndexAndPlay(index)"),
    method<"Armature", "GoToFrameIndexAndPause",
           [](Armature& armature, int frame) { armature.getAnimation()->gotoAndPause(frame); }>(
        "GoToFrameIndexAndPause(index)"),
    method<"Armature", "GetCurrentFrameIndex",
           [](Armature& armature) { return armature.getAnimation()->getCurrentFrameIndex(); }>("GetCurrentFrameIndex"),
    method<"Armature", "HasAnimation",
           [](Armature& armature, const char* name) { return armature.getAnimation()->getMovement(name) != nullptr; }>(
        "HasAnimation(name)"),
    method<"Armature", "PauseAnimation", [](Armature& armature) { armature.getAnimation()->pause(); }>(
        "PauseAnimation"),
    method<"Armature", "ResumeAnimation", [](Armature& armature) { armature.getAnimation()->resume(); }>(
        "ResumeAnimation"),
    method<"Armature", "StopAnimation", [](Armature& armature) { armature.getAnimation()->stop(); }>("StopAnimation"),
    method<"Armature", "GetAnimationsCount",
           [](Armature& armature) { return armature.getAnimation()->getMovementCount(); }>("GetAnimationsCount"),
    method<"Armature", "GetCurrentAnimationID",
           [](Armature& armature) { return armature.getAnimation()->getCurrentMovementID(); }>("GetCurrentAnimationID"),
    method<"Armature", "SetAnimationEventCallFunc",
           [](Armature& armature, PyObject* callback) {
               armature.getAnimation()->setMovementScriptCallback(callback);
           }>("SetAnimationEventCallFunc(callback)"),
    method<"Armature", "SetFrameEventCallFunc",
           [](Armature& armature, PyObject* callback) { armature.getAnimation()->setFrameScriptCallback(callback); }>(
        "SetFrameEventCallFunc(callback)"),
    method<"Armature", "AddBone",
           [](Armature& armature, Bone* bone, const char* parent) {
               if (bone) armature.addBone(bone, parent);
           }>("AddBone(bone, parent)"),
    method<"Armature", "RemoveBone",
           [](Armature& armature, Bone* bone, bool recursion) {
               if (bone) armature.removeBone(bone, recursion);
           }>("RemoveBone(bone, recursive)"),
    method<"Armature", "GetBone", [](Armature& armature, const char* name) { return armature.getBone(name); }>(
        "GetBone(name)"),
    method<"Armature", "GetBoneAtPoint",
           [](Armature& armature, float x, float y) { return armature.getBoneAtPoint(x, y); }>("GetBoneAtPoint(x, y)"),
    method<"Armature", "SetBlendFunc", [](Armature& armature, BlendFunc blend) { armature.setBlendFunc(blend); }>(
        "SetBlendFunc(source, destination)"),
    method<"Armature", "getBlendFunc", [](Armature& armature) { return armature.getBlendFunc(); }>("GetBlendFunc"),
    method<"Armature", "SetSpeedScale",
           [](Armature& armature, float scale) { armature.getAnimation()->setSpeedScale(scale); }>(
        "SetSpeedScale(scale)"),
    method<"Armature", "GetSpeedScale", [](Armature& armature) { return armature.getAnimation()->getSpeedScale(); }>(
        "GetSpeedScale"),
    method<"Armature", "SetLight", [](Armature& armature, int level) { armature.setLight(level); }>("SetLight(level)"),
    method<"Armature", "SetHSL",
           [](Armature& armature, bool on, Opt<int> hue, Opt<int> saturation, Opt<int> brightness) {
               armature.setHSL(on, hue, saturation, brightness);
           }>("SetHSL(enabled)", "hue", "saturation", "bright"),
    method<"Armature", "SetCustomEffect",
           [](Armature& armature, bool on, GLProgramState* state, Opt<bool> batched) {
               armature.setCustomEffect(on, state, batched);
           }>("SetCustomEffect(enabled, shader)", "enableBatchDraw"),
    method<"Armature", "GetAnimFrameCountByName",
           [](Armature& armature, const char* name) { return armature.getAnimation()->getAnimFrameCount(name); }>(
        "GetAnimFrameCountByName(name)"),
    method<"Armature", "GetAnimFrameCountByIndex",
           [](Armature& armature, int index) { return armature.getAnimation()->getAnimFrameCountByIndex(index); }>(
        "GetAnimFrameCountByIndex(index)"),
    method<"Armature", "GetAnimationNameList", getAnimationNameList>("GetAnimationNameList"),
    method<"Armature", "GetBoneNameList", getBoneNameList>("GetBoneNameList"),
    method<"Armature", "GetOriginalFPSByName", getOriginalFPS>("GetOriginalFPSByName(name)"),
};

extern ScriptType cArmature;
ScriptType cArmature{
    .name = "CArmature",
    .wraps = &scriptTypeOf<Armature>,
    .methods = armatureMethods,
    .ancestor = &cNode,
    .creator = creator<[](Opt<const char*> name) { return Armature::create(name ? name.value : ""); }>("name"),
    .creationError = "CArmature",
};

}  // namespace engine

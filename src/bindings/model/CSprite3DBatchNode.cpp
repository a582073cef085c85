#include "bindings/model/modelArguments.h"
#include "model/Sprite3DBatchNode.h"

namespace engine {

using Batch = Sprite3DBatchNode;

static void addChildAndAnimation(Batch& batch, Sprite3D* child, const std::string& file, Opt<int> startFrame,
                                 Opt<int, -1> endFrame, Opt<float, 30.f> frameRate, Opt<bool> loop,
                                 Opt<float> transTime, Opt<int> firstFrame) {
    Animation3D* animation = Animation3D::create(file);
    if (!child || !animation) return;
    batch.addChildAndAnimation(child, animation, startFrame, endFrame, loop, frameRate, transTime, firstFrame);
}

static void setCastShadow(Batch& batch, bool casts, OptGroundHeight height, Opt<int> offsetX, Opt<int> offsetZ) {
    batch.setCastShadow(casts, shadowCastingOf(height, offsetX, offsetZ));
}

static void enableSpecular(Batch& batch, bool enabled, Opt<float, -1.f> intensity, Opt<float, -1.f> power,
                           OptObject<Texture2D> texture) {
    batch.enableSpecular(enabled, texture, intensity, power);
}

static constexpr ScriptMethod modelBatchMethods[] = {
    method<"Sprite3DBatchNode", "InitWithFile", [](Batch& b, const std::string& file) { return b.initWithFile(file); }>(
        "InitWithFile(file)"),
    method<"Node", "AddBatchChild", [](Batch& b, Sprite3D& child) { b.addBatchChild(&child); }>("AddBatchChild(child)"),
    method<"Sprite3DBatchNode", "AddChildAndAnimation", addChildAndAnimation>("AddChildAndAnimation(child, file)",
                                                                              "startFrame", "endFrame", "frameRate",
                                                                              "loop", "transTime", "firstStartFrame"),
    method<"Sprite3DBatchNode", "SetLightMask", [](Batch& b, unsigned mask) { b.setLightMask(mask); }>(
        "SetLightMask(mask)"),
    method<"Sprite3DBatchNode", "SetCastShadow", setCastShadow>("SetCastShadow(enabled)", "groundHeight", "offsetX",
                                                                "offsetZ"),
    method<"Sprite3DBatchNode", "EnableAlphaTest", [](Batch& b, bool on) { b.enableAlphaTest(on); }>(
        "EnableAlphaTest(enabled)"),
    method<"Sprite3DBatchNode", "EnableFog", [](Batch& b, bool on) { b.enableFog(on); }>("EnableFog(enabled)"),
    method<"Sprite3DBatchNode", "EnableSpecular", enableSpecular>("EnableSpecular(enabled)", "intensity", "power",
                                                                  "texture"),
};

extern ScriptType cSprite3DBatchNode;
ScriptType cSprite3DBatchNode{
    .name = "CSprite3DBatchNode",
    .wraps = &scriptTypeOf<Batch>,
    .methods = modelBatchMethods,
    .ancestor = &cNode,
    .creator = creator<[](AnyArguments) { return Batch::create(); }>(),
};

}  // namespace engine

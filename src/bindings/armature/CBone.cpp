#include "armature/Bone.h"
#include "armature/displays/DisplayBuilder.h"
#include "particles/ParticleSystemQuad.h"
#include "script/ScriptType.h"
#include "sprites/effects/ShaderSprite.h"

namespace engine {

using armature::Bone;

extern ScriptType cNode;

static void addDisplay(Bone& bone, Node* node, int index) {
    if (!node) return;
    bone.addDisplay(node, index);
    bone.setIgnoreMovementBoneData(true);
}

/// A new display is in its place at once, not only in the next frame.
static void placeDisplay(Bone& bone) {
    const bool wasDirty = bone.isTransformDirty();
    bone.setTransformDirty(true);
    armature::DisplayBuilder::updateDisplay(bone, 0, true);
    bone.setTransformDirty(wasDirty);
}

/// Nodes other than sprites and particles are only handed back to a script that has them already.
static PyObject* wrapDisplay(Node* node) {
    if (auto* sprite = dynamic_cast<extension::ShaderSprite*>(node)) return toScript(sprite);
    if (auto* sprite = dynamic_cast<Sprite*>(node)) return toScript(sprite);
    if (auto* particles = dynamic_cast<ParticleSystemQuad*>(node)) return toScript(particles);
    return toScript(node && node->getPythonObject() ? node : nullptr);
}

static PyObject* getDisplayWithIndex(Bone& bone, int index) {
    const auto* entry = bone.getDisplayManager()->getDecorativeDisplayByIndex(index);
    return wrapDisplay(entry ? entry->getDisplay() : nullptr);
}

static std::vector<std::string> getDisplayNames(Bone& bone) {
    std::vector<std::string> names;
    for (const auto* entry : bone.getDisplayManager()->getDecorativeDisplayList()) {
        names.push_back(entry->getDisplayData()->displayName);
    }
    return names;
}

static constexpr ScriptMethod armatureBoneMethods[] = {
    method<"Bone", "InitWithName", [](Bone& bone, const char* name) { return bone.init(name); }>("InitWithName(name)"),
    method<"Bone", "getName", [](Bone& bone) { return bone.getName(); }>("GetName"),
    method<"Bone", "AddDisplay", addDisplay>("AddDisplay(node, index)"),
    method<"Bone", "RemoveDisplay", [](Bone& bone, int index) { bone.removeDisplay(index); }>("RemoveDisplay(index)"),
    method<"Bone", "ChangeDisplayWithIndex",
           [](Bone& bone, int index, bool force) {
               bone.changeDisplayWithIndex(index, force);
               placeDisplay(bone);
           }>("ChangeDisplayWithIndex(index, force)"),
    method<"Bone", "ChangeDisplayWithName",
           [](Bone& bone, const char* name, bool force) {
               bone.changeDisplayWithName(name, force);
               placeDisplay(bone);
           }>("ChangeDisplayWithName(name, force)"),
    method<"Bone", "SetVisibleRecursively", [](Bone& bone, bool visible) { bone.setVisibleRecursively(visible); }>(
        "SetVisibleRecursively(visible)"),
    method<"Bone", "CheckPointIsInBoneRecursively",
           [](Bone& bone, float x, float y) { return bone.isPointInBoneRecursively(x, y); }>(
        "CheckPointIsInBoneRecursively(x, y)"),
    method<"Bone", "getDisplayRenderNode", [](Bone& bone) { return wrapDisplay(bone.getDisplayRenderNode()); }>(
        "GetDisplayRenderNode"),
    method<"Bone", "getDisplayRenderNodeType", [](Bone& bone) { return bone.getDisplayRenderNodeType(); }>(
        "GetDisplayRenderNodeType"),
    method<"Bone", "GetDisplayWithIndex", getDisplayWithIndex>("GetDisplayWithIndex(index)"),
    method<"Bone", "GetDecoDisplayCount",
           [](Bone& bone) { return bone.getDisplayManager()->getDecorativeDisplayList().size(); }>(
        "GetDecoDisplayCount"),
    method<"Bone", "GetDecoDisplayNameList", getDisplayNames>("GetDecoDisplayNameList"),
};

extern ScriptType cBone;
ScriptType cBone{
    .name = "CBone",
    .wraps = &scriptTypeOf<Bone>,
    .methods = armatureBoneMethods,
    .ancestor = &cNode,
    .creator = creator<[](Opt<const char*> name) { return Bone::create(name ? name.value : ""); }>("name"),
    .creationError = "CBone",
};

}  // namespace engine

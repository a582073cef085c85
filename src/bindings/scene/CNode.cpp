#include <bit>

#include "base/log.h"
#include "base/mainThread.h"
#include "renderer/programs/GLProgramState.h"
#include "scene/Action.h"
#include "scene/Node.h"
#include "scene/events/Touch.h"
#include "script/ScriptType.h"
#include "script/TimerScriptHandler.h"

namespace engine {

// Methods that need more than their engine operation.

static void addChild(Node& parent, Node& child, std::optional<int> z, unsigned tagBits) {
    const int tag = static_cast<int>(tagBits);
    if (z && tag >= 0) {
        parent.addChild(&child, *z, tag);
    } else if (z) {
        parent.addChild(&child, *z);
    } else {
        parent.addChild(&child);
        if (tag >= 0) child.setTag(tag);
    }
}

/// A factor of 0 counts as not given.
static void setScale(Node& node, float scale, float scaleY, float scaleZ) {
    if (scaleY == 0) {
        node.setScale(scale);
    } else {
        node.setScaleX(scale);
        node.setScaleY(scaleY);
    }
    if (scaleZ != 0) node.setScaleZ(scaleZ);
}

static PyObject* getScale(Node& node, bool withZ) {
    if (withZ) return makeTuple(node.getScaleX(), node.getScaleY(), node.getScaleZ());
    return makeTuple(node.getScaleX(), node.getScaleY());
}

static void setRotationAxisAngle(Node& node, const Vec3& axis, float degrees) {
    Quaternion rotation;
    Quaternion::createFromAxisAngle(axis, static_cast<float>(degrees * 3.141592653589793 / 180), &rotation);
    node.setRotationQuat(rotation);
}

static Node* getParent(Node& node) {
    Node* parent = node.getParent();
    if (!parent || !parent->isPendingDelete()) return parent;
    parent->removeChild(&node, false);
    return nullptr;
}

static PyObject* getChildren(Node& node) {
    node.sortAllChildren();
    return makeTupleOf(node.getChildren());
}

static std::tuple<bool, Vec3> checkIntersectWithRay(Node& node, const Vec3& start, const Vec3& end, bool recursive,
                                                    bool returnIfFound, int type, const Rect& rect) {
    Vec3 hit;
    const bool found = node.checkIntersectWithRay(start, end, hit, recursive, returnIfFound, type, rect);
    return {found, hit};
}

// Scripts name a camera by its number, or with "bitwise" several by their bits.
static int getCameraMask(Node& node, bool bitwise) {
    const unsigned mask = node.getCameraMask();
    return bitwise ? static_cast<int>(mask) : std::countr_zero((mask & 0x1ff) | 0x200);
}
static void setCameraMask(Node& node, int value, bool recursive, bool bitwise) {
    const unsigned mask = bitwise ? static_cast<unsigned>(value) : 1u << (static_cast<unsigned>(value) % 32);
    node.setCameraMask(static_cast<unsigned short>(mask), recursive);
}

static constexpr ScriptMethod nodeMethods[] = {
    // Names and family.
    method<"Node", "SetName", [](Node& n, const std::string& name) { n.setName(name); }>("SetName(name)"),
    method<"Node", "GetName", [](Node& n) { return n.getName(); }>("GetName"),
    method<"Node", "SetTag", [](Node& n, int tag) { n.setTag(tag); }>("SetTag(tag)"),
    method<"Node", "getTag", [](Node& n) { return n.getTag(); }>("GetTag"),
    method<"Node", "SetParent",
           [](Node& n, Node& parent, std::optional<int> z, Opt<unsigned, ~0u> tag) { addChild(parent, n, z, tag); }>(
        "SetParent(parent)", "z", "tag"),
    method<"Node", "AddChild",
           [](Node& n, Node& child, std::optional<int> z, Opt<unsigned, ~0u> tag) { addChild(n, child, z, tag); }>(
        "AddChild(child)", "z", "tag"),
    method<"Node", "GetChildByTag", [](Node& n, int tag) { return n.getChildByTag(tag); }>("GetChildByTag(tag)"),
    method<"Node", "RemoveChild", [](Node& n, Node* child, bool cleanup) { n.removeChild(child, cleanup); }>(
        "RemoveChild(child, cleanup)")
        .about("With cleanup the child's actions and timers end for good."),
    method<"Node", "RemoveChildByTag", [](Node& n, int tag, bool cleanup) { n.removeChildByTag(tag, cleanup); }>(
        "RemoveChildByTag(tag, cleanup)"),
    method<"Node", "RemoveAllChildrenWithCleanup", [](Node& n, AnyArguments) { n.removeAllChildren(); }>(
        "RemoveAllChildrenWithCleanup"),
    method<"Node", "getChildrenCount", [](Node& n) { return n.getChildrenCount(); }>("GetChildrenCount"),
    method<"Node", "getChildren", [](Node& n) { return getChildren(n); }>("GetChildren"),
    method<"Node", "getParent", [](Node& n) { return getParent(n); }>("GetParent"),

    // Order.
    method<"Node", "ReorderChild",
           [](Node& n, Node* child, int z) {
               if (child && child->getParent() == &n) n.reorderChild(child, z);
           }>("ReorderChild(child, z)"),
    method<"Node", "SetZ", [](Node& n, int z) { n.setLocalZOrder(z); }>("SetZ(z)").about(
        "Its order among its siblings."),
    method<"Node", "getZOrder", [](Node& n) { return n.getLocalZOrder(); }>("GetZ"),
    method<"Node", "SetGlobalZ", [](Node& n, float z) { n.setGlobalZOrder(z); }>("SetGlobalZ(z)")
        .about("Its order among all nodes, whatever their parents; those at 0 are drawn in the order of the tree."),
    method<"Node", "GetGlobalZ", [](Node& n) { return n.getGlobalZOrder(); }>("GetGlobalZ"),

    // Actions and timers.
    method<"Node", "RunAction", [](Node& n, Action& action) { return n.runAction(&action); }>("RunAction(action)"),
    method<"Node", "StopAction", [](Node& n, Action* action) { n.stopAction(action); }>("StopAction(action)"),
    method<"Node", "StopAllActions",
           [](Node& n, Opt<int, -1> tag) { tag < 0 ? n.stopAllActions() : n.stopAllActionsByTag(tag); }>(
        "StopAllActions", "tag"),
    method<"Node", "GetActionsCount", [](Node& n) { return n.getNumberOfRunningActions(); }>("GetActionsCount"),
    method<"Node", "Pause", [](Node& n) { n.pause(); }>("Pause"),
    method<"Node", "Resume", [](Node& n) { n.resume(); }>("Resume"),
    method<"Node", "CreatePyCommand",
           [](Node& n, const ScriptCallback& callback, float interval) {
               if (!callback) log("Can't call CreatePyCommand!!");
               return n.createPyCommand(callback, interval);
           }>("CreatePyCommand(function, interval)")
        .about("A timer: calls function(node, time) in each interval, as long as it returns true."),
    method<"Node", "UnscheduleAll", [](Node& n) { n.unscheduleAllCallbacks(); }>("UnscheduleAll"),
    method<"Node", "cleanup", [](Node& n) { n.cleanup(); }>("Cleanup"),

    // Place, size and turn.
    method<"Node", "SetPos",
           [](Node& n, float x, float y, Opt<float> z) {
               n.setPosition(x, y);
               n.setPositionZ(z);
           }>("SetPos(x, y)", "z"),
    method<"Node", "getPosition", [](Node& n) { return n.getPosition(); }>("GetPos"),
    method<"Node", "getPosition3D", [](Node& n) { return n.getPosition3D(); }>("GetPos3D"),
    method<"Node", "SetGLZ", [](Node& n, float z) { n.setPositionZ(z); }>("SetGLZ(z)")
        .about("Its depth in space, for 3D."),
    method<"Node", "GetGLZ", [](Node& n) { return n.getPositionZ(); }>("GetGLZ"),
    method<"Node", "SetScaleX", [](Node& n, float scale) { n.setScaleX(scale); }>("SetScaleX(scale)"),
    method<"Node", "SetScaleY", [](Node& n, float scale) { n.setScaleY(scale); }>("SetScaleY(scale)"),
    method<"Node", "SetScale", [](Node& n, float s, Opt<float> y, Opt<float> z) { setScale(n, s, y, z); }>(
        "SetScale(scale)", "scaleY", "scaleZ"),
    method<"Node", "GetScale", [](Node& n, Opt<bool> withZ) { return getScale(n, withZ); }>("GetScale", "withZ"),
    method<"Node", "SetRotation", [](Node& n, float angle) { n.setRotation(angle); }>("SetRotation(degrees)"),
    method<"Node", "getRotation", [](Node& n) { return n.getRotation(); }>("GetRotation"),
    method<"Node", "SetRotation3D", [](Node& n, Vec3 angles) { n.setRotation3D(angles); }>("SetRotation3D(x, y, z)"),
    method<"Node", "SetRotation3DOld", [](Node& n, Vec3 angles) { n.setRotation3DOld(angles); }>(
        "SetRotation3DOld(x, y, z)"),
    method<"Node", "getRotation3D", [](Node& n) { return n.getRotation3D(); }>("GetRotation3D"),
    method<"Node", "SetRotationAxisAngle",
           [](Node& n, Vec3 axis, float degrees) { setRotationAxisAngle(n, axis, degrees); }>(
        "SetRotationAxisAngle(x, y, z, degrees)"),
    method<"Node", "SetSkewX", [](Node& n, float angle) { n.setSkewX(angle); }>("SetSkewX(degrees)"),
    method<"Node", "GetSkewX", [](Node& n) { return n.getSkewX(); }>("GetSkewX"),
    method<"Node", "SetSkewY", [](Node& n, float angle) { n.setSkewY(angle); }>("SetSkewY(degrees)"),
    method<"Node", "GetSkewY", [](Node& n) { return n.getSkewY(); }>("GetSkewY"),
    method<"Node", "SetAnchorPoint", [](Node& n, Vec2 point) { n.setAnchorPoint(point); }>("SetAnchorPoint(x, y)"),
    method<"Node", "getAnchorPoint", [](Node& n) { return n.getAnchorPoint(); }>("GetAnchorPoint"),
    method<"Node", "IgnoreAnchorPointForPosition",
           [](Node& n, bool ignore) { n.ignoreAnchorPointForPosition(ignore); }>(
        "IgnoreAnchorPointForPosition(ignore)"),
    method<"Node", "isIgnoreAnchorPointForPosition", [](Node& n) { return n.isIgnoreAnchorPointForPosition(); }>(
        "IsIgnoreAnchorPointForPosition"),
    method<"Node", "SetContentSize", [](Node& n, Size size) { n.setContentSize(size); }>(
        "SetContentSize(width, height)"),
    method<"Node", "getContentSize", [](Node& n) { return n.getContentSize(); }>("GetContentSize"),
    method<"Node", "boundingBox", [](Node& n) { return n.getBoundingBox(); }>("BoundingBox"),
    method<"Node", "getVisibleRect", [](Node& n) { return n.getVisibleRect(); }>("GetVisibleRect"),

    // From one space to another.
    method<"Node", "ConvertToNodeSpace", [](Node& n, Vec2 p) { return n.convertToNodeSpace(p); }>(
        "ConvertToNodeSpace(x, y)"),
    method<"Node", "ConvertToNodeSpaceAR", [](Node& n, Vec2 p) { return n.convertToNodeSpaceAR(p); }>(
        "ConvertToNodeSpaceAR(x, y)"),
    method<"Node", "ConvertToWorldSpace", [](Node& n, Vec2 p) { return n.convertToWorldSpace(p); }>(
        "ConvertToWorldSpace(x, y)"),
    method<"Node", "ConvertToWorldSpaceAR", [](Node& n, Vec2 p) { return n.convertToWorldSpaceAR(p); }>(
        "ConvertToWorldSpaceAR(x, y)"),
    method<"Node", "ConvertToNodeSpace3D", [](Node& n, Vec3 p) { return n.convertToNodeSpace3D(p); }>(
        "ConvertToNodeSpace3D(x, y, z)"),
    method<"Node", "ConvertToWorldSpace3D", [](Node& n, Vec3 p) { return n.convertToWorldSpace3D(p); }>(
        "ConvertToWorldSpace3D(x, y, z)"),
    method<"Node", "ConvertTouchToNodeSpace", [](Node& n, Touch& touch) { return n.convertTouchToNodeSpace(&touch); }>(
        "ConvertTouchToNodeSpace(touch)"),
    method<"Node", "ConvertTouchToNodeSpaceAR",
           [](Node& n, Touch& touch) { return n.convertTouchToNodeSpaceAR(&touch); }>(
        "ConvertTouchToNodeSpaceAR(touch)"),
    method<"Node", "CheckIntersectWithRay",
           [](Node& n, Vec3 start, Vec3 end, Opt<bool, true> recursive, Opt<bool, true> returnIfFound,
              Opt<uint8_t> type, Opt<float> x, Opt<float> y, Opt<float> width, Opt<float> height) {
               return checkIntersectWithRay(n, start, end, recursive, returnIfFound, type, {x, y, width, height});
           }>("CheckIntersectWithRay(startX, startY, startZ, endX, endY, endZ)", "recursive", "returnIfFound", "type",
              "localRectX", "localRectY", "localRectWidth", "localRectHeight"),

    // Looks.
    method<"Node", "SetVisible", [](Node& n, bool visible) { n.setVisible(visible); }>("SetVisible(visible)"),
    method<"Node", "isVisible", [](Node& n) { return n.isVisible(); }>("IsVisible"),
    method<"Node", "SetOpacity", [](Node& n, uint8_t opacity) { n.setOpacity(opacity); }>("SetOpacity(opacity)"),
    method<"Node", "getOpacity", [](Node& n) { return n.getOpacity(); }>("GetOpacity"),
    method<"Node", "SetColor", [](Node& n, Color3B color) { n.setColor(color); }>("SetColor(red, green, blue)"),
    method<"Node", "getColor", [](Node& n) { return n.getColor(); }>("GetColor"),
    method<"Node", "SetCascadeColorEnabled", [](Node& n, bool enabled) { n.setCascadeColorEnabled(enabled); }>(
        "SetCascadeColorEnabled(enabled)"),
    method<"Node", "isCascadeColorEnabled", [](Node& n) { return n.isCascadeColorEnabled(); }>("IsCascadeColorEnabled"),
    method<"Node", "SetCascadeOpacityEnabled", [](Node& n, bool enabled) { n.setCascadeOpacityEnabled(enabled); }>(
        "SetCascadeOpacityEnabled(enabled)"),
    method<"Node", "isCascadeOpacityEnabled", [](Node& n) { return n.isCascadeOpacityEnabled(); }>(
        "IsCascadeOpacityEnabled"),
    method<"Node", "GetShaderState", [](Node& n) { return n.getGLProgramState(); }>("GetShaderState"),
    method<"Node", "visit",
           [](Node& n) {
               requireMainThread();
               n.visit();
           }>("Visit"),

    // Touches.
    method<"Node", "setTouchEnabled", [](Node& n, bool enabled) { n.setTouchEnabled(enabled); }>(
        "SetTouchEnabled(enabled)"),
    method<"Node", "isTouchEnabled", [](Node& n) { return n.isTouchEnabled(); }>("IsTouchEnabled"),
    method<"Node", "setTouchMode", [](Node& n, int mode) { n.setTouchMode(mode); }>("SetTouchMode(mode)"),
    method<"Node", "getTouchMode", [](Node& n) { return n.getTouchMode(); }>("GetTouchMode"),
    method<"Node", "setSwallowsTouches", [](Node& n, bool swallows) { n.setSwallowsTouches(swallows); }>(
        "SetSwallowsTouches(swallows)"),
    method<"Node", "isSwallowsTouches", [](Node& n) { return n.isSwallowsTouches(); }>("IsSwallowsTouches"),

    // Cameras.
    method<"Node", "GetCameraMask", [](Node& n, Opt<bool> bitwise) { return getCameraMask(n, bitwise); }>(
        "GetCameraMask", "bitwise"),
    method<"Node", "SetCameraMask",
           [](Node& n, int value, Opt<bool> recursive, Opt<bool> bitwise) {
               setCameraMask(n, value, recursive, bitwise);
           }>("SetCameraMask(camera)", "recursive", "bitwise"),
    method<"Node", "SetAutoChildCameraMask", [](Node& n, bool automatic) { n.setAutoChildCameraMask(automatic); }>(
        "SetAutoChildCameraMask(automatic)"),
    method<"Node", "SetIsStopVisitTreeOnDiffCam",
           [](Node& n, bool stop) { n.setStopVisitTreeOnDifferentCamera(stop); }>("SetIsStopVisitTreeOnDiffCam(stop)"),
    method<"Node", "SetIsNoDepthTest",
           [](Node& n, bool noDepthTest, Opt<bool> recursive) { n.setIsNoDepthTest(noDepthTest, recursive); }>(
        "SetIsNoDepthTest(noDepthTest)", "recursive"),
    method<"Node", "UpdateBillboards", [](Node& n) { n.updateBillboards(); }>("UpdateBillboards"),
};

extern ScriptType cNode;
ScriptType cNode{
    .name = "CNode",
    .wraps = &scriptTypeOf<Node>,
    .methods = nodeMethods,
    .creator = creator<[](AnyArguments) { return Node::create(); }>(),
};

}  // namespace engine

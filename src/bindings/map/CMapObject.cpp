#include "bindings/map/mapMethods.h"
#include "map/CCKvMap.h"
#include "map/grids/CCKvMapBlock.h"
#include "map/grids/CCKvMapJump.h"
#include "map/tiles/CCKvMapMap.h"
#include "map/walking/CCMoveObjProxy.h"
#include "scene/Director.h"

namespace engine {

extern ScriptType cNode;

template <FixedText Operation, auto Function>
static constexpr ScriptMethod raising(const char* name) {
    return method<"CCKvMap", Operation, Function>(name);
}

template <FixedText Operation, auto Function, PyObject* (*Answer)() = logAndNone, typename... Keywords>
static constexpr ScriptMethod logging(const char* name, Keywords... keywords) {
    return forgivingEntry<MethodEntry<"CCKvMap", Operation, Function>, Answer>(name, keywords...);
}

static PyObject* minusOne() {
    PyErr_Clear();
    return toScript(-1);
}

static Cell wholeSize(const Size& size) {
    return {truncated(size.width), truncated(size.height)};
}

static std::vector<std::tuple<Cell, int>> getAllJumps(CCKvMap& map) {
    std::vector<std::tuple<Cell, int>> jumps;
    for (const auto& [cell, jump] : map.getMapJump()->getJumps()) jumps.emplace_back(cell, jump->getValue());
    return jumps;
}

// --- The eight ways to ask for a walk ---

enum Search { IN_VIEW, GLOBAL };
enum WalkResult { STARTED, TRACK };

template <Search Where, WalkResult What>
static PyObject* walk(CCKvMap& map, Node* node, Vec2 target, float speed, Node* tracked, float range, Opt<bool> force) {
    const WalkRequest request{target, speed, tracked, range, Where == GLOBAL, force};
    if (What == STARTED) return toScript(map.walkTo(node, request));
    if (!node) Py_RETURN_NONE;
    return toScript(map.walkToTrack(node, request));
}

template <Search Where, WalkResult What>
static PyObject* forceWalk(CCKvMap& map, Node* node, Vec2 target, float speed, Node* tracked, float range) {
    return walk<Where, What>(map, node, target, speed, tracked, range, {true});
}

static constexpr ScriptMethod mapMethods[] = {
    raising<"getMapHero", [](CCKvMap& m) { return m.getMapHero() ? m.getMapHero()->getNode() : nullptr; }>(
        "GetMapHero"),
    raising<"setMapHero",
            [](CCKvMap& m, Node* node) {
                if (node) m.setMapHero(node);
            }>("SetMapHero(node)"),
    raising<"removeMapHero",
            [](CCKvMap& m) {
                if (m.getMapHero()) m.setMapHero(nullptr);
            }>("RemoveMapHero"),
    // A node gets its proxy when it first walks, and loses it when it is removed: these have nothing to do.
    raising<"addMoveObj", [](CCKvMap&, PyObject*) {}>("AddMoveObj(node)"),
    raising<"removeMoveObj", [](CCKvMap&, PyObject*) {}>("RemoveMoveObj(node)"),
    raising<"removeAllMoveObjs", [](CCKvMap&) {}>("RemoveAllMoveObjs"),
    function<[](AnyArguments) {}>("SetMoveObjPosition"),

    logging<"walkTo", walk<IN_VIEW, STARTED>, logAndFalse>("WalkTo(node, x, y, speedFactor, followed, range)", "force"),
    logging<"walkTo", walk<GLOBAL, STARTED>, logAndFalse>("WalkToGlobal(node, x, y, speedFactor, followed, range)",
                                                          "force"),
    logging<"walkToTrack", walk<IN_VIEW, TRACK>>("WalkToTrack(node, x, y, speedFactor, followed, range)", "force"),
    logging<"walkToTrack", walk<GLOBAL, TRACK>>("WalkToGlobalTrack(node, x, y, speedFactor, followed, range)", "force"),
    raising<"walkTo", forceWalk<IN_VIEW, STARTED>>("WalkToEx(node, x, y, speedFactor, followed, range)"),
    raising<"walkTo", forceWalk<GLOBAL, STARTED>>("WalkToGlobalEx(node, x, y, speedFactor, followed, range)"),
    raising<"walkToTrack", forceWalk<IN_VIEW, TRACK>>("WalkToTrackEx(node, x, y, speedFactor, followed, range)"),
    raising<"walkToTrack", forceWalk<GLOBAL, TRACK>>("WalkToGlobalTrackEx(node, x, y, speedFactor, followed, range)"),
    raising<"stopWalk", [](CCKvMap& m, Node* node) { m.stopWalk(node); }>("StopWalk(node)"),
    logging<"setMoveSpeed", [](CCKvMap& m, Node* node, float speed) { return m.setMoveSpeed(node, speed); }, minusOne>(
        "SetMoveSpeed(node, speedFactor)"),
    raising<"getHeroRoute", [](CCKvMap& m) { return m.getHeroRoute(); }>("GetHeroRoute"),
    raising<"goTo", [](CCKvMap& m, Vec2 position) { return m.goTo(position); }>("GoTo(x, y)")
        .about("Puts the hero down somewhere else."),
    raising<"notifyPosChange", [](CCKvMap& m, Node* node) { m.notifyPosChange(node); }>("NotifyPosChange(node)")
        .about("To be called when a script has moved a walking node itself: its walk ends there."),

    logging<"addBlock", [](CCKvMap& m, Cell cell) { m.getMapBlock()->addValue(cell); }>("AddBlock(x, y)"),
    logging<"removeBlock", [](CCKvMap& m, Cell cell) { m.getMapBlock()->subtractValue(cell); }>("RemoveBlock(x, y)"),
    raising<"removeAllBlocks", [](CCKvMap& m, AnyArguments) { m.getMapBlock()->clearValues(); }>("RemoveAllBlocks"),
    raising<"getBlock", [](CCKvMap& m, Cell cell) { return m.getMapBlock()->getValue(cell); }>("GetBlock(x, y)"),
    logging<"addShelter", [](CCKvMap& m, Cell cell) { m.getMapShelter()->addValue(cell); }>("AddShelter(x, y)"),
    logging<"removeShelter", [](CCKvMap& m, Cell cell) { m.getMapShelter()->subtractValue(cell); }>(
        "RemoveShelter(x, y)"),
    raising<"removeAllShelters", [](CCKvMap& m, AnyArguments) { m.getMapShelter()->clearValues(); }>(
        "RemoveAllShelters"),
    raising<"getShelter", [](CCKvMap& m, Cell cell) { return m.getMapShelter()->getValue(cell); }>("GetShelter(x, y)"),
    raising<"getJump", [](CCKvMap& m, Cell cell) { return m.getMapJump()->getJump(cell); }>("GetJump(x, y)"),
    raising<"getAllJumps", getAllJumps>("GetAllJumps"),

    raising<"getMapSize", [](CCKvMap& m) { return wholeSize(m.getMapSize()); }>("GetMapSize"),
    raising<"getBgMapSize", [](CCKvMap& m) { return wholeSize(m.getBgMapSize()); }>("GetBgMapSize"),
    raising<"convertToNodeSpace",
            [](CCKvMap& m, Vec2 point) { return m.convertToNodeSpace(Director::getInstance()->convertToGL(point)); }>(
        "ConvertToMapPos(x, y)"),
    raising<"getBGLayer", [](CCKvMap& m) -> Node* { return m.getBGLayer(); }>("GetBackGroundMap"),
    raising<"getMapLayer", [](CCKvMap& m) -> Node* { return m.getMapLayer(); }>("GetFrontGroundMap"),
    logging<"setCanVisit", [](CCKvMap& m, bool canVisit) { m.getMapLayer()->setCanVisit(canVisit); }>(
        "SetCanVisit(visible)"),
    raising<"getLayerStatus", [](CCKvMap& m, Cell cell) { return m.getLayerStatus(m.getLayerNameByPos(cell)); }>(
        "GetLayerStatusByPos(x, y)"),
    raising<"getLayerStatus", [](CCKvMap& m, const char* name) { return m.getLayerStatus(name); }>(
        "GetLayerStatusByName(name)"),
    raising<"getLayerNameByPos", [](CCKvMap& m, Cell cell) { return m.getLayerNameByPos(cell); }>(
        "GetLayerNameByPos(x, y)"),
    raising<"getTextureByLayerName", [](CCKvMap& m, const char* name) { return m.getTextureByLayerName(name); }>(
        "GetTextureByLayerName(name)"),
    raising<"getVisibleLayerCount", [](CCKvMap& m) { return m.getMapLayer()->getTargetCount(); }>(
        "GetVisibleLayerCount"),
    raising<"getRenderLayerCount", [](CCKvMap& m) { return m.getMapLayer()->getRenderedTargetCount(); }>(
        "GetRenderLayerCount"),

    logging<"SetMapGlobalZOrder", [](CCKvMap&, float z) { CCKvMap::mapGlobalZOrder = z; }>("SetMapGlobalZOrder(z)"),
    raising<"GetMapGlobalZOrder", [](CCKvMap&) { return CCKvMap::mapGlobalZOrder; }>("GetMapGlobalZOrder"),
    logging<"SetMapCameraMask", [](CCKvMap&, int camera) { CCKvMap::mapCameraMask = cameraMaskOf(camera); }>(
        "SetMapCameraMask(camera)"),
    raising<"GetMapCameraMask", [](CCKvMap&) { return cameraNumberOf(CCKvMap::mapCameraMask); }>("GetMapCameraMask"),
    logging<"SetMapBGSpeed", [](CCKvMap&, float speed) { CCKvMap::backgroundSpeed = speed; }>("SetMapBGSpeed(speed)"),
    raising<"GetMapBGSpeed", [](CCKvMap&) { return CCKvMap::backgroundSpeed; }>("GetMapBGSpeed"),
};

ScriptType cMapObject{
    .name = "CCCKvMap",
    .wraps = &scriptTypeOf<CCKvMap>,
    .methods = mapMethods,
    .ancestor = &cNode,
    .creator = creator<[] { return CCKvMap::create(); }>(),
};

}  // namespace engine

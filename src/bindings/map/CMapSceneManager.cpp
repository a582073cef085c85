#include "bindings/map/mapMethods.h"
#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"

namespace engine {

using Manager = CCKvMapSceneManager;

// An instance that a script made itself holds no manager. Its methods differ in what they do then.

/// Logs the usual warning.
template <FixedText Operation, auto Function, PyObject* (*Answer)() = logAndNone>
static constexpr ScriptMethod checked(const char* name) {
    return forgivingEntry<MethodEntry<"CCKvMapSceneManager", Operation, Function>, Answer>(name);
}

template <auto Function>
struct SilentEntry : MethodEntry<"", "", Function> {
    static PyObject* keyed(PyObject* self, PyObject* arguments, PyObject* keywords) {
        if (!PyWrapper::enter(self).object) Py_RETURN_NONE;
        return MethodEntry<"", "", Function>::keyed(self, arguments, keywords);
    }
};

/// Does nothing.
template <auto Function, PyObject* (*Answer)() = logAndNone>
static constexpr ScriptMethod silent(const char* name) {
    return forgivingEntry<SilentEntry<Function>, Answer>(name);
}

/// Works all the same.
template <auto Function, PyObject* (*Answer)() = logAndNone>
static constexpr ScriptMethod shared(const char* name, auto... keywords) {
    return forgivingEntry<FunctionEntry<Function>, Answer>(name, keywords...);
}

static Manager* manager() {
    PythonThread::waitForTurn();
    return Manager::getInstance();
}

static PyObject* logAndRankOne() {
    PyObject* none = logAndNone();
    manager()->setLogRank(1);
    return none;
}

static Cell serverPos2ClientPos(Manager& m, Cell cell) {
    const Vec2 position = m.serverPos2ClientPos(cell);
    return {truncated(position.x), truncated(position.y)};
}

static constexpr ScriptMethod mapSceneMethods[] = {
    function<manager>("GetInstance"),
    function<[] { Manager::destroyInstance(); }>("Destroy"),

    silent<[](Manager& m, Node* parent, const char* name, Node* hero) { return m.enterScene(parent, name, hero); }>(
        "EnterScene(parent, name, hero)"),
    silent<[](Manager& m, Node* parent, const char* name, Vec2 start) {
        return m.enterSceneByPos(parent, name, start);
    }>("EnterSceneByPos(parent, name, x, y)"),
    checked<"leaveScene", [](Manager& m) { return m.leaveScene(); }>("LeaveScene"),
    checked<"getCurrentMap", [](Manager& m) { return m.getCurrentMap(); }>("GetCurrentMap"),

    checked<"setSceneScale", [](Manager& m, float scale) { m.setSceneScale(scale); }>("SetSceneScale(scale)"),
    silent<[](Manager& m) { return m.getMapScale(); }>("GetMapScale"),
    silent<[](Manager& m) { return m.getMapScale(); }>("GetMapScaleEx"),
    silent<[](Manager& m, float scale) { m.setMapScale(scale); }>("SetMapScale(scale)"),
    silent<[](Manager& m, float scale) { return m.doMapScale(scale); }, logAndZero>("DoMapScale(scale)")
        .about("Zooms the current map to this scale, round the hero."),
    checked<"handleScaleZ", [](Manager& m, int flag) { return m.handleScaleZ(flag); }, logAndZero>(
        "HandleScaleZ(enabled)"),
    silent<[](Manager& m) { return m.getMapUnit(); }>("GetMapUnit"),
    silent<[](Manager& m, int unit) { m.setMapUnit(unit); }>("SetMapUnit(pixels)")
        .about("The side of a cell at scale 1."),
    silent<[](Manager& m, int x, int y) { return m.clientPos2ServerPos(Vec2(x, y)); }>("ClientPos2ServerPos(x, y)")
        .about("The cell at a position."),
    silent<serverPos2ClientPos>("ServerPos2ClientPos(x, y)").about("The centre of a cell."),
    checked<"setMapPos", [](Manager& m, Vec2 position) { m.setMapPos(position); }>("SetMapPos(x, y)"),
    // The view always has the window's size.
    checked<"setMapSize", [](Manager&, Size) {}>("SetMapSize(width, height)"),

    checked<"getMapResPath", [](Manager& m) { return m.getMapResPath(); }>("GetMapResPath"),
    checked<"setMapResPath", [](Manager& m, const char* folder) { m.setMapResPath(folder); }>("SetMapResPath(folder)"),
    checked<"getMapImgPath", [](Manager& m) { return m.getMapImgPath(); }>("GetMapImgPath"),
    checked<"setMapImgPath", [](Manager& m, const char* folder) { m.setMapImgPath(folder); }>("SetMapImgPath(folder)"),
    silent<[](Manager& m) { return m.getMapPixelFormat(); }>("GetMapPixelFormat"),
    silent<[](Manager& m, int format) { m.setMapPixelFormat(format); }>("SetMapPixelFormat(pixelFormat)"),
    silent<[](Manager& m) { return m.getDisplayScope(); }>("GetDisplayScope"),
    silent<[](Manager& m, int scope) { m.setDisplayScope(scope); }>("SetDisplayScope(pixels)"),
    checked<"getLoadAllLayers", [](Manager& m) { return m.getLoadAllLayers(); }>("GetLoadAllLayers"),
    checked<"setLoadAllLayers", [](Manager& m, int all) { m.setLoadAllLayers(all); }>("SetLoadAllLayers(enabled)"),
    shared<[] { return manager()->getMapGlobalZOrder(); }>("GetMapGlobalZOrder"),
    shared<[](float z) { manager()->setMapGlobalZOrder(z); }>("SetMapGlobalZOrder(z)"),
    shared<[] { return cameraNumberOf(manager()->getMapCameraMask()); }>("GetMapCameraMask"),
    shared<[](int camera) { manager()->setMapCameraMask(cameraMaskOf(camera)); }>("SetMapCameraMask(camera)"),

    checked<"getOptimizeRoute", [](Manager& m) { return m.getOptimizeRoute(); }>("GetOptimizeRoute"),
    checked<"setOptimizeRoute", [](Manager& m, bool optimize) { m.setOptimizeRoute(optimize); }>(
        "SetOptimizeRoute(enabled)"),
    shared<[] { return manager()->getRouteTimeout(); }>("GetRouteTimeout"),
    shared<[](int steps) { manager()->setRouteTimeout(steps); }>("SetRouteTimeout(steps)"),

    checked<"getIsBlkDisplay", [](Manager& m) { return m.getIsBlkDisplay(); }>("GetIsBlkDisplay"),
    checked<"setIsBlkDisplay", [](Manager& m, bool display) { m.setIsBlkDisplay(display); }>("SetIsBlkDisplay(shown)"),
    shared<[](Opt<int, 1> rank) { manager()->setLogRank(rank); }, logAndRankOne>("SetLogRank", "rank"),
    checked<"testVBO", [](Manager& m) { m.testVBO(); }>("TestVBO"),
    checked<"checkMapChildPos", [](Manager&) { return 0; }>("CMC"),
};

ScriptType cMapSceneManager{
    .name = "CCCKvMapSceneManager",
    .wraps = &scriptTypeOf<Manager>,
    .methods = mapSceneMethods,
};

}  // namespace engine

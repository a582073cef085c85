#pragma once

#include <cmath>
#include <string>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "map/Cell.h"
#include "math/Size.h"

namespace engine {

class CCKvMap;
class CCKvMapScene;
class Event;
class Node;
class Touch;

/// The door through which scripts enter and leave maps, the store of the settings that hold for all maps, and the
/// map's voice towards the scripts' module "map". There is one, and it lives as long as the process.
class CCKvMapSceneManager : public Ref {
public:
    static CCKvMapSceneManager* getInstance() { return instance ? instance : makeInstance(); }
    /// Leaves the map and lets go of the scene and the scripts' module. The settings stay.
    static void destroyInstance();

    /// May lengths be divided by it?
    static bool isUsableFactor(float factor) { return factor > 0 && std::isfinite(factor); }

    // --- Maps. Entering the one that is current changes nothing ---
    bool enterScene(Node* parent, const std::string& name, Node* hero);
    bool enterSceneByPos(Node* parent, const std::string& name, const Vec2& start);
    bool leaveScene();
    CCKvMapScene* getCurrentScene() const;
    CCKvMap* getCurrentMap() const;

    // --- Scales. What is not positive and finite is refused ---
    /// Of the whole map node. It can be set once between leaving one map and entering the next.
    bool setSceneScale(float scale);
    float getSceneScale() const { return _sceneScale; }
    /// Of the pictures and grids of the maps to come.
    void setMapScale(float scale);
    float getMapScale() const { return _mapScale; }
    /// Zooms the current map round the hero; false when it would not fill the window any more.
    bool doMapScale(float scale);
    /// How far doMapScale has taken the map from the scale that was set.
    float getZoom() const { return _mapScale / _baseMapScale; }
    /// The side of a cell at scale 1, in pixels.
    void setMapUnit(int unit);
    int getMapUnit() const { return _mapUnit; }

    // --- Cells and positions ---
    float getCellSize() const { return static_cast<float>(_mapUnit) * _mapScale; }
    /// The cell's centre.
    Vec2 serverPos2ClientPos(Cell cell) const { return CellScale{_mapScale, _mapUnit}.centreOf(cell); }
    Cell clientPos2ServerPos(const Vec2& position) const { return CellScale{_mapScale, _mapUnit}.cellAt(position); }

    // --- The view ---
    /// That of the window.
    Size getVisibleSize() const;
    Size getVisibleSizeInPixels() const;
    /// Added to every placement of a map.
    void setMapPos(const Vec2& position) { _mapPos = position; }
    const Vec2& getMapPos() const { return _mapPos; }

    // --- Files and tiles ---
    void setMapResPath(const std::string& folder) { _mapResPath = folder; }
    const std::string& getMapResPath() const { return _mapResPath; }
    void setMapImgPath(const std::string& folder) { _mapImgPath = folder; }
    const std::string& getMapImgPath() const { return _mapImgPath; }
    /// For JPEG tiles.
    void setMapPixelFormat(int format) { _mapPixelFormat = format; }
    int getMapPixelFormat() const { return _mapPixelFormat; }
    /// A tile outside the view is kept while more pixels than this of its neighbour are inside.
    void setDisplayScope(int scope) { _displayScope = scope; }
    int getDisplayScope() const { return _displayScope; }
    void setLoadAllLayers(int all) { _loadAllLayers = all; }
    int getLoadAllLayers() const { return _loadAllLayers; }
    void setMapGlobalZOrder(float z) { _mapGlobalZOrder = z; }
    float getMapGlobalZOrder() const { return _mapGlobalZOrder; }
    void setMapCameraMask(int mask) { _mapCameraMask = mask; }
    int getMapCameraMask() const { return _mapCameraMask; }

    // --- Routes and objects ---
    void setOptimizeRoute(bool optimize) { _optimizeRoute = optimize; }
    bool getOptimizeRoute() const { return _optimizeRoute; }
    /// In steps of a search: who follows a walker whose route took more, shares that route.
    void setRouteTimeout(int steps) { _routeTimeout = steps; }
    int getRouteTimeout() const { return _routeTimeout; }
    /// Not 0: a zoom orders the objects that don't walk by their height too. Gives the value before.
    int handleScaleZ(int flag) { return std::exchange(_scaleZ, flag); }
    bool isScaleZ() const { return _scaleZ != 0; }

    // --- Only kept for scripts ---
    void setIsBlkDisplay(bool display) { _blockDisplay = display; }
    bool getIsBlkDisplay() const { return _blockDisplay; }
    void setLogRank(int rank) { _logRank = rank; }

    // --- Calls of the scripts' module "map" ---
    bool dispatchMapTouch(const char* function, Touch* touch, Event* event);
    void notifyMapLoading(int value, float progress);
    void notifyHeroCell(Cell cell);

    /// Makes, fills and frees two GL buffers.
    void testVBO();

private:
    CCKvMapSceneManager();
    ~CCKvMapSceneManager() override;
    static CCKvMapSceneManager* makeInstance();

    bool enter(Node* parent, const std::string& name, const Vec2& start, Node* hero);
    /// Imported on demand; null when the scripts have none. The interpreter must be held.
    PyObject* scriptModule();

    static inline CCKvMapSceneManager* instance = nullptr;

    RefPtr<CCKvMapScene> _scene;
    PyObject* _module = nullptr;  // Owned.
    bool _importFailed = false;

    float _sceneScale = 1;
    bool _sceneScaleLocked = false;
    float _mapScale = 1.5f;
    float _baseMapScale = 1.5f;
    int _mapUnit = 14;
    Vec2 _mapPos;

    std::string _mapResPath = "map/";
    std::string _mapImgPath = "map/imgs/";
    int _mapPixelFormat = 4;
    int _displayScope = 200;
    int _loadAllLayers = 0;
    float _mapGlobalZOrder = 0;
    int _mapCameraMask = 1;

    bool _optimizeRoute = true;
    int _routeTimeout = 5000;
    int _scaleZ = 0;
    bool _blockDisplay = true;
    int _logRank = 4;
};

}  // namespace engine

#pragma once

#include <chrono>

#include "map/Cell.h"
#include "map/tiles/FirstLoad.h"
#include "map/walking/WalkRequest.h"
#include "map/walking/Walkers.h"
#include "scene/Node.h"

namespace engine {

class CCKvMapBlock;
class CCKvMapJump;
class CCKvMapMap;
class CCKvMapScene;
class CCMoveObjProxy;

/// The world that scripts walk on: two layers of pictures, the grids of blocks and shelters, the jump points, and a
/// proxy for each node that walks. Positions are in the map's own space. Moving the map scrolls it.
class CCKvMap : public Node {
public:
    using Clock = std::chrono::steady_clock;

    static CCKvMap* create();
    bool init() override;
    /// `file` lies in the map resource folder and names the map's other files there. A failure is logged.
    bool loadMapDescription(const std::string& file);
    /// Null: the map was left. Its tiles, its zoom and its walks end, silently.
    void setScene(CCKvMapScene* scene);
    void update(float dt) override;

    // --- Its parts, which it always has ---
    CCKvMapMap* getMapLayer() const;
    CCKvMapMap* getBGLayer() const;
    CCKvMapBlock* getMapBlock() const;
    CCKvMapBlock* getMapShelter() const;
    CCKvMapJump* getMapJump() const;
    Size getMapSize() const;
    Size getBgMapSize() const;
    /// The manager's when the map was made. From then on it only weighs the cells of a search.
    float getMapScale() const { return _mapScale; }
    void setMapScale(float scale) { _mapScale = scale; }

    // --- The tiles ---
    /// Empty where no tile lies.
    std::string getLayerNameByPos(Cell cell) const;
    std::string getLayerStatus(const std::string& tileName) const;
    /// The GL name; 0 while the tile has no texture.
    int getTextureByLayerName(const std::string& tileName) const;
    /// Names a tile of this very map, so that a picture that comes after the map was left finds no taker.
    uint32_t tileKeyOf(const std::string& tileName) const;
    /// Empty for a key of another map.
    std::string tileNameOfKey(uint32_t key) const;
    /// The tile loader holds the tile's picture now.
    void onTileReady(const std::string& tileName);
    /// Lets both layers ask for what the window shows of them now.
    void updateLayers();
    FirstLoad::State getLoadState() const { return _firstLoad.getState(); }
    void setLoadState(FirstLoad::State state) { _firstLoad.setState(state); }

    // --- The view (CCKvMapView.cpp) ---
    using Node::setPosition;
    void setPosition(float x, float y) override;
    /// Its scale times those of its ancestors.
    float getWorldScale() const;
    Vec2 mapToWorld(const Vec2& point) const { return point * getWorldScale() + _position; }
    Vec2 worldToMap(const Vec2& point) const { return (point - _position) / getWorldScale(); }
    /// What the window shows of the map.
    Rect getViewRect() const;
    /// The position at which the map has the point in the middle of the window, as far as its edges allow.
    Vec2 centerViewOn(const Vec2& point) const;
    /// Where the background stands in the window.
    Vec2 getBGPosition() const { return _position * backgroundSpeed; }
    /// Places the map, and starts to load what is seen then.
    void initView(const Vec2& start);
    /// The same for a hero who was put down somewhere else; the tiles of the old place go.
    void resetViewAt(const Vec2& position);
    bool fillsWindowAt(float mapScale) const;
    /// Pictures and grids get the scale. All else is moved and scaled with them, and walks go on.
    void zoom(const MapZoom& zoom);

    // --- Walkers (CCKvMapWalking.cpp). A null node is refused ---
    Walkers& getWalkers() { return _walkers; }
    CCMoveObjProxy* getMapHero() const { return _walkers.getHero(); }
    /// Null removes the hero.
    void setMapHero(Node* node);
    bool addMoveObj(Node* node);
    CCMoveObjProxy* getProxyOf(const Node* node) const { return _walkers.find(node); }
    /// A script has moved the node itself: its walk ends there, silently.
    bool notifyPosChange(Node* node);
    /// False when the node has no proxy; it is placed all the same.
    bool setObjPosition(Node* node, const Vec2& position);
    /// Puts the hero down somewhere else.
    bool goTo(const Vec2& position);
    bool walkTo(Node* node, const WalkRequest& request);
    /// The cells where the walk starts, turns and ends; none when it doesn't start.
    std::vector<Cell> walkToTrack(Node* node, WalkRequest request);
    /// Those of the hero's last walkTo.
    const std::vector<Cell>& getHeroRoute() const { return _heroRoute; }
    void stopWalk(Node* node);
    bool setMoveSpeed(Node* node, float speedFactor);
    /// Appends the points to walk through. `window` limits the search; null allows the whole grid.
    bool getRoutePath(const Vec2& start, const Vec2& target, std::vector<Vec2>& route, const Rect* window);
    /// How many cells the last search has looked at.
    int getSearchSteps() const { return _searchSteps; }

    void removeChild(Node* child, bool cleanup = true) override;
    void destroyChild(Node* child) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;

    // --- For all maps ---
    /// How fast the background moves with the map: 0 not at all, 1 as fast.
    static inline float backgroundSpeed = 0.1f;
    // Only kept for scripts: tiles take the scene manager's.
    static inline float mapGlobalZOrder = 0;
    static inline int mapCameraMask = 1;
    /// The time of the load's time-out and of the walkers' throttle. Tests put their own here.
    static inline Clock::time_point (*now)() = Clock::now;

private:
    CCKvMap();
    ~CCKvMap() override;

    void addChildHelper(Node* child, int localZOrder, int tag, const std::string& name, bool setTag) override;
    void leave();

    /// All but the map's own parts, and those who follow others.
    bool isZoomed(const Node& child) const;
    static void scaleBy(Node& node, float ratio);
    /// Who leaves the map has the size that it would have without the zoom.
    void unzoom(Node* child);
    void unzoomChildren();

    /// As centerViewOn, but not in whole points.
    Vec2 exactViewOn(const Vec2& point) const;

    RefPtr<CCKvMapMap> _mapLayer;
    RefPtr<CCKvMapMap> _backgroundLayer;
    RefPtr<CCKvMapBlock> _block;
    RefPtr<CCKvMapBlock> _shelter;
    RefPtr<CCKvMapJump> _jumps;
    float _mapScale;
    float _zoom;                     // How much larger than by their own scale the scripts' nodes are.
    CCKvMapScene* _scene = nullptr;  // It clears this when it lets go.

    const uint16_t _serial;
    FirstLoad _firstLoad{*this};
    int _frames = 0;

    Walkers _walkers{*this};
    std::vector<Cell> _heroRoute;
    int _searchSteps = 0;
};

}  // namespace engine

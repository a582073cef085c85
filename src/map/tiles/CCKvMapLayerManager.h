#pragma once

#include <string>
#include <unordered_map>

#include "base/Ref.h"
#include "base/RefPtr.h"

namespace engine {

class CCKvMap;
class Texture2D;

/// The tile loader: turns the names of tiles into textures and holds them for the map that is shown. Tiles go ahead of
/// other pictures in the texture cache's queue. One that can't be loaded is tried three times in a visit of the map.
class CCKvMapLayerManager : public Ref {
public:
    static CCKvMapLayerManager* getInstance();

    void setMap(CCKvMap* map) { _map = map; }
    CCKvMap* getMap() const { return _map; }
    /// The visit is over: no map, no textures, and what is still on its way finds no taker.
    void purge();

    /// Null when it isn't held.
    Texture2D* getTexture(const std::string& name) const;
    /// Null when the picture can't be loaded.
    Texture2D* loadTextureSync(const std::string& name);
    /// In the background, unless it is held; a tile of the map layer is attached when it arrives. `key` is the map's.
    void requestTexture(const std::string& name, uint32_t key);
    /// The map hears of its arrival, also when it is held already.
    void requestFirstLoadTexture(const std::string& name, uint32_t key);
    /// It stays in the texture cache until that drops what nobody uses.
    void unloadTexture(const std::string& name);
    void releaseAllTextures();

    static bool isJpegFile(const std::string& name);

private:
    /// How the loading of one picture stands.
    struct Load {
        int failures = 0;
        bool underWay = false;
        bool isFirstLoad = false;

        bool mayBeTried() const { return failures + underWay < 3; }
    };

    CCKvMapLayerManager();
    ~CCKvMapLayerManager() override;

    void request(const std::string& name, uint32_t key);
    void onTextureLoaded(Texture2D* texture, const std::string& path, uint32_t key);

    CCKvMap* _map = nullptr;                                       // It clears this when it is left.
    std::unordered_map<std::string, RefPtr<Texture2D>> _textures;  // By name.
    std::unordered_map<std::string, Load> _loads;                  // By path.
};

}  // namespace engine

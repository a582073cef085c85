#include "map/tmx/TMXLayer.h"
#include "map/tmx/TMXTiledMap.h"
#include "script/ScriptType.h"

namespace engine {

using experimental::TMXTiledMap;

extern ScriptType cNode;

static constexpr ScriptMethod tiledMapMethods[] = {
    method<"TMXTiledMap", "GetLayer", [](TMXTiledMap& m, const char* name) { return m.getLayer(name); }>(
        "GetLayer(name)"),
    method<"TMXTiledMap", "GetMapSize", [](TMXTiledMap& m) { return m.getMapSize(); }>("GetMapSize"),
    method<"TMXTiledMap", "GetTileSize", [](TMXTiledMap& m) { return m.getTileSize(); }>("GetTileSize"),
    method<"TMXTiledMap", "GetObjectGroup", [](TMXTiledMap& m, const char* name) { return m.getObjectGroup(name); }>(
        "GetObjectGroup(name)"),
    method<"TMXTiledMap", "GetProperty",
           [](TMXTiledMap& m, const char* name) { return m.getProperty(name).asString(); }>("GetProperty(name)"),
};

ScriptType cTMXTiledMap{
    .name = "CTMXTiledMap",
    .wraps = &scriptTypeOf<TMXTiledMap>,
    .methods = tiledMapMethods,
    .ancestor = &cNode,
    .creator = creator<[](const char* file) { return TMXTiledMap::create(file); }>("(file)"),
    .creationError = "TMXTiledMap",
};

}  // namespace engine

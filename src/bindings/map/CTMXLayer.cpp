#include "map/tmx/TMXLayer.h"
#include "script/ScriptType.h"
#include "sprites/Sprite.h"

namespace engine {

using experimental::TMXLayer;

extern ScriptType cNode;

static constexpr ScriptMethod tileLayerMethods[] = {
    method<"TMXLayer", "GetTileGIDAt", [](TMXLayer& l, Vec2 tile) { return l.getTileGIDAt(tile); }>(
        "GetTileGIDAt(x, y)"),
    method<"TMXLayer", "SetTileGID", [](TMXLayer& l, uint32_t gid, Vec2 tile) { l.setTileGID(gid, tile); }>(
        "SetTileGID(gid, x, y)"),
    method<"TMXLayer", "GetTileAt", [](TMXLayer& l, Vec2 tile) { return l.getTileAt(tile); }>("GetTileAt(x, y)"),
    method<"TMXLayer", "RemoveTileAt", [](TMXLayer& l, Vec2 tile) { l.removeTileAt(tile); }>("RemoveTileAt(x, y)"),
    method<"TMXLayer", "GetLayerSize", [](TMXLayer& l) { return l.getLayerSize(); }>("GetLayerSize"),
    method<"TMXLayer", "GetMapTileSize", [](TMXLayer& l) { return l.getMapTileSize(); }>("GetMapTileSize"),
    method<"TMXLayer", "GetProperty", [](TMXLayer& l, const char* name) { return l.getProperty(name).asString(); }>(
        "GetProperty(name)"),
};

ScriptType cTMXLayer{
    .name = "CTMXLayer",
    .wraps = &scriptTypeOf<TMXLayer>,
    .methods = tileLayerMethods,
    .ancestor = &cNode,
    .creator = creator<[] { return (new TMXLayer)->autorelease(); }>(),
};

}  // namespace engine

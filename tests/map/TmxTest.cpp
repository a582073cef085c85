#include "map/MapTest.h"
#include "map/tmx/TMXLayer.h"
#include "map/tmx/TMXTiledMap.h"
#include "support/damage.h"

using namespace engine;
using experimental::TMXTiledMap;

namespace {

constexpr char tileset[] = R"(<tileset firstgid="1" tilewidth="32" tileheight="32"><image source="a.png"/></tileset>)";
// The GIDs 1, 2, 0, 1 in each of the ways to write them.
constexpr char elements[] =
    R"(<data><tile gid="1"/><tile gid="2"/><tile/><tile gid="2147483649"/><tile gid="2"/></data>)";
constexpr char base64[] = R"(<data encoding="base64"> AQAAAAIAAAAAAAAAAQAAAA== </data>)";
constexpr char zlib[] = R"(<data encoding="base64" compression="zlib">eJxjZGBgYGKAAEYgBgAAPAAF</data>)";
constexpr char gzip[] = R"(<data encoding="base64" compression="gzip">H4sIAAAAAAACA2NkYGBgYoAARiAGAD4jVBYQAAAA</data>)";
constexpr char objects[] = R"(<objectgroup name="things" x="1">
    <object name="door" x="10" y="20" width="5" height="30" gid="7">
      <properties><property name="to" value="cave"/><property name="to" value="hall"/></properties></object>
    <object name="door" type="second"><polyline points="0,0 10,-5"/>
      <properties><property name="sign">no
entry</property></properties></object></objectgroup>)";

std::string layer(const std::string& name, const std::string& data,
                  const std::string& more = R"(width="2" height="2")") {
    return "<layer name=\"" + name + "\" " + more + ">" + data + "</layer>";
}

std::string document(const std::string& content, const std::string& orientation = "orthogonal") {
    return R"(<map width="10" height="10" tilewidth="32" tileheight="32" orientation=")" + orientation + "\">" +
           content + "</map>";
}

class TmxTest : public MapTest {
protected:
    void load(const std::string& content) {
        write("a.png", plainPicture(0xFF0000, 64));
        write("a.tmx", document(content));
        ASSERT_TRUE(
            run("t = CTMXTiledMap(folder + 'a.tmx'); l = t.GetLayer('a')\n"
                "def gids(l): return [l.GetTileGIDAt(x, y) for y in (0, 1) for x in (0, 1)]"));
    }
};

}  // namespace

TEST_F(TmxTest, EachLayerHasItsOwnEncoding) {
    load(tileset + layer("a", zlib) + layer("b", elements) + layer("c", base64) + layer("d", gzip) +
         R"(<imagelayer><image source="sky.png"/></imagelayer>)");
    EXPECT_EQ(eval("[gids(t.GetLayer(name)) for name in 'abcd'] == [[1, 2, 0, 1]] * 4"), "True");
    EXPECT_EQ(eval("t.GetMapSize(), t.GetTileSize(), t.GetContentSize(), l.GetLayerSize(), t.GetLayer('a') is l"),
              "((10.0, 10.0), (32.0, 32.0), (64.0, 64.0), (2.0, 2.0), True)");
}

TEST_F(TmxTest, UnusableLayersAreLeftOut) {
    const std::pair<std::string, const char*> cases[] = {
        {tileset + layer("a", ""), "missing"},
        {tileset + layer("a", R"(<data encoding="csv">1,2,0,1</data>)"), "CSV"},
        {tileset + layer("a", R"(<data encoding="base64" compression="zstd">AQAAAAIAAAAAAAAAAQAAAA==</data>)"),
         "compressed"},
        {tileset +
             layer("a",
                   R"(<data encoding="base64"><chunk width="2" height="2">AQAAAAIAAAAAAAAAAQAAAA==</chunk></data>)"),
         "infinite"},
        {tileset + layer("a", R"(<data><chunk width="2" height="2"><tile gid="1"/></chunk></data>)"), "infinite"},
        {tileset + layer("a", base64, R"(width="3" height="2")"), "damaged"},
        {tileset + layer("a", elements, R"(width="4097" height="4096")"), "too large"},
        {tileset + layer("a", elements, R"(width="-2" height="-2")"), "no size"},
        {tileset + layer("a", base64, R"(width="2" height="2" visible="0")"), ""},
        {tileset + ("<group visible=\"0\"><group>" + layer("a", base64) + "</group></group>"), ""},
        {R"(<tileset tilewidth="32" tileheight="32"><image source="none.png"/></tileset>)" + layer("a", base64),
         "none.png"},
        {R"(<tileset tilewidth="65" tileheight="32"><image source="a.png"/></tileset>)" + layer("a", base64), "a.png"},
        {R"(<image source="a.png"/><tile id="1"/><object/><polygon points="1,1"/><data/>)" + layer("a", base64), ""},
    };
    for (const auto& [content, cause] : cases) {
        testing::internal::CaptureStdout();
        load(content);
        EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr(cause)) << content;
        EXPECT_EQ(eval("l, t.GetChildrenCount()"), "(None, 0)") << content;
    }
    write("a.tmx", "<map><layer></map>");
    EXPECT_EQ(eval("CTMXTiledMap(folder + 'a.tmx').GetMapSize(), CTMXTiledMap('none').GetMapSize()"), "(None, None)");
}

TEST_F(TmxTest, TilesetFilesGetTheirFirstGidAndMayNotNameThemselves) {
    write("b.png", plainPicture(0, 260));
    write("b.tsx", R"(<tileset tilewidth="32" tileheight="32" margin="2" spacing="2"><image source="b.png"/>
        <tile id="3"><properties><property name="wet" value="1"/></properties></tile>
        <tileset source="./b.tsx"/></tileset>)");
    const std::string text = document(tileset + std::string(R"(<tileset firstgid="5" source="b.tsx"/>)") +
                                      layer("a", R"(<data><tile gid="13"/></data>)"));
    const auto info = TMXMapInfo::createFromString(text, folder);
    ASSERT_EQ(info->tilesets.size(), 2u);
    TMXTilesetInfo second = info->tilesets[1];
    second.imageSize = {260, 260};
    EXPECT_EQ(second.tileRectForGID(13 | TileGid::FLIPPED_VERTICALLY).origin, Vec2(36, 36));
    const TMXTiledMap* map = TMXTiledMap::createFromString(text, folder);
    EXPECT_EQ(map->getTilePropertiesForGID(8).asValueMap().size(), 1u);
    EXPECT_NE(map->getLayer("a"), nullptr) << "it takes the second picture: the first is missing";
}

TEST_F(TmxTest, OrientationsPlaceTilesAndLayers) {
    load("");
    const std::string content = tileset + layer("a", base64, R"(width="2" height="2" x="1")");
    const std::tuple<const char*, Vec2, Vec2> cases[] = {
        {"orthogonal", {32, 0}, {32, 0}}, {"isometric", {16, 0}, {16, -16}}, {"hexagonal", {27.7128f, -16}, {}}};
    for (const auto& [orientation, tile, position] : cases) {
        const auto* made = TMXTiledMap::createFromString(document(content, orientation), folder)->getLayer("a");
        EXPECT_TRUE(made->positionForTile({1, 1}).fuzzyEquals(tile, 0.001f)) << orientation;
        EXPECT_EQ(made->getPosition(), position) << orientation;
    }
}

TEST_F(TmxTest, WhatOnlyTheEditorShowsIsNamedOnce) {
    const std::pair<std::string, const char*> cases[] = {
        {document("", "staggered"), "a staggered grid"},
        {document("", "hexagonal"), "a hexagonal grid"},
        {document(R"(<tileset firstgid="1" columns="0"><tile id="0"><image source="a.png"/></tile>
            <tile id="1"><image source="b.png"/></tile></tileset>)"),
         "a tileset of single pictures"},
        {document(R"(<imagelayer/><imagelayer/>)"), "an image layer"},
        {document(R"(<layer tintcolor="#ff0000"/><group tintcolor="#00ff00"/>)"), "a tint"},
        {document(R"(<layer offsetx="3"/><group offsety="-2"/>)"), "an offset"},
        {document(tileset + std::string(R"(<tileset firstgid="2" tilewidth="32"/>)") + layer("a", base64)),
         "several tilesets"},
    };
    for (const auto& [text, what] : cases) {
        testing::internal::CaptureStdout();
        TMXTiledMap::createFromString(text, folder);
        const std::string log = testing::internal::GetCapturedStdout();
        EXPECT_THAT(log, testing::HasSubstr(what));
        EXPECT_EQ(log.find(what), log.rfind(what)) << log;
    }
}

TEST_F(TmxTest, ScriptsReadObjectsAndProperties) {
    const std::string properties = R"(<property name="p" value="first"/><property name="p" value="second"/>)";
    load(properties + tileset + layer("a", properties + base64) + objects);
    run("g = t.GetObjectGroup('things')");
    EXPECT_EQ(eval("t.GetProperty('p'), l.GetProperty('p'), l.GetProperty('q'), t.GetObjectGroup('none')"),
              "('first', 'first', '', None)");
    EXPECT_EQ(eval("sorted(g.GetObjectByName('door').items())"),
              "[('gid', '7'), ('height', 30.0), ('name', 'door'), ('to', 'hall'), ('type', ''), ('width', 5.0), "
              "('x', 42.0), ('y', 270.0)]");
    EXPECT_EQ(eval("g.GetObjectsNum(), g.GetObjectAtIndex(1)['polylinePoints'], g.GetObjectAtIndex(2), "
                   "g.GetObjectAtIndex(-1), CTMXObjectGroup().GetObjectsNum()"),
              "(2, [(32, 0), (42, -5)], {}, {}, 0)");
    EXPECT_EQ(eval("g.GetObjectAtIndex(1)['sign']"), "'no\\nentry'");
}

TEST_F(TmxTest, ScriptsChangeSingleTiles) {
    load(tileset + layer("a", base64));
    run("l.SetTileGID(3, 0, 1); l.RemoveTileAt(1, 1); l.SetTileGID(4, 2, 0); l.SetTileGID(4, -1, 1)");
    EXPECT_EQ(eval("gids(l), l.GetTileAt(1, 1), l.GetTileGIDAt(0, 2)"), "([1, 2, 3, 0], None, 0)");
    run("s = l.GetTileAt(1, 0); l.SetTileGID(4, 1, 0)");
    EXPECT_EQ(eval("gids(l), s is l.GetTileAt(1, 0), s.GetPos(), s.GetTextureRect()"),
              "([1, 4, 3, 0], True, (32.0, 32.0), (32.0, 32.0, 32.0, 32.0))");
    for (const char* removal :
         {"l.RemoveTileAt(0, 0)", "l.RemoveChild(s, 1)", "s.Destroy()", "l.RemoveAllChildrenWithCleanup(1)"}) {
        run(std::string("l.SetTileGID(1, 0, 0); s = l.GetTileAt(0, 0); s.SetTag(99); ") + removal + "; del s");
        frames(1);
        EXPECT_EQ(eval("l.GetTileGIDAt(0, 0), l.GetTileAt(0, 0)"), "(0, None)") << removal;
    }
    run("l = CTMXLayer(); l.SetTileGID(1, 0, 0)");
    EXPECT_EQ(eval("gids(l), l.GetLayerSize()"), "([0, 0, 0, 0], (0.0, 0.0))");
}

TEST_F(TmxTest, SurvivesDamage) {
    load("");
    const std::string intact =
        document(tileset + layer("a", zlib) + layer("b", elements) + layer("c", base64) + objects);
    damage(intact, [&](const std::string& bytes) {
        const TMXTiledMap* map = TMXTiledMap::createFromString(bytes, folder);
        const bool whole =
            map && map->getChildrenCount() == 3 && map->getLayer("a") && map->getLayer("a")->getTileAt({});
        frames(1);
        return whole;
    });
}

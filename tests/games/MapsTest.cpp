#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "games/colours.h"
#include "map/mapFiles.h"
#include "support/GameRun.h"
#include "support/animationFiles.h"

/// Two tiles side by side, the left one red; the right one has no picture yet. The hero walks where the player clicks.
static void addMap(GameRun& game) {
    game.resource("Resources/map/t.map", "t.lay t.blk t.jmp none t.shl")
        .resource("Resources/map/t.lay", tileLayer(2, 1))
        .resource("Resources/map/t.blk", freeGrid(37, 19))
        .resource("Resources/map/t.shl", freeGrid(37, 19))
        .resource("Resources/map/t.jmp", "0\n")
        .resource("Resources/map/imgs/m0000.png", plainPicture(red))
        .resource("Resources/hero.png", plainPicture(white, 8))
        .script("map", R"(
            from C_map import CMapSceneManager
            from C_object import *

            class Hero(CNode):
                def MoveEnd(self, direction):
                    self.arrived = True
                    print 'arrived', self.GetPos(), direction

            manager = CMapSceneManager.GetInstance()
            scene, hero, body = CScene(), Hero(), CSprite.CreateWithFile('hero.png')

            def Enter():
                hero.AddChild(body)
                hero.SetPos(115.5, 115.5)
                manager.EnterScene(scene, 't', hero)
                manager.GetCurrentMap().AddChild(hero)
                CDisplayLinkDirector.GetInstance().RunWithScene(scene)

            def OnMapLoading(world, zero, progress): print 'loaded', progress
            def MapTouchBegan(touch, event): return True
            def MapTouchEnded(touch, event):
                world = manager.GetCurrentMap()
                x, y = world.ConvertTouchToNodeSpace(touch)
                world.WalkTo(hero, x, y, 1.0, None, 0.0)
        )");
}

static constexpr char enterMap[] = R"(
    import map
    def Start(): map.Enter()
    def Loop(time): pass
)";

/// Waits until the pixel has the colour.
static Picture screenWith(GameRun& game, int x, int y, uint32_t colour) {
    Picture picture = game.screen();
    for (int tries = 0; tries < 2000 && picture.at(x, y) != colour; ++tries) picture = game.screen();
    EXPECT_EQ(picture.at(x, y), colour) << "at " << x << ", " << y;
    return picture;
}

TEST(Maps, TheHeroWalksWhereThePlayerClicksAndTheViewFollows) {
    GameRun game(enterMap);
    addMap(game);
    game.resource("Resources/map/imgs/m0001.png", plainPicture(blue));
    game.start();
    ASSERT_TRUE(game.waitFor("loaded 0.5\nloaded 1.0"));
    EXPECT_EQ(screenWith(game, 116, 124, white).count(blue), 0);
    game.click(300, 124);
    ASSERT_TRUE(game.waitFor("arrived (305.0, 116.0) 29"));
    const Picture picture = screenWith(game, 241, 124, blue);
    EXPECT_EQ(picture.at(160, 124), white);
    EXPECT_EQ(picture.at(237, 124), red);
    EXPECT_EQ(picture.count(0), 0);
    game.stop();
}

TEST(Maps, AMissingTileIsGivenUp) {
    GameRun game(enterMap);
    addMap(game);
    game.start();
    ASSERT_TRUE(game.waitFor("loaded 1.0"));
    game.click(300, 124);
    ASSERT_TRUE(game.waitFor("arrived"));
    game.stop();
    const std::string log = game.log();
    int mentions = 0;
    for (size_t at = 0; (at = log.find("m0001.png", at)) != log.npos; ++at) ++mentions;
    EXPECT_THAT(mentions, testing::AllOf(testing::Ge(1), testing::Le(3)));
}

TEST(Maps, ZoomsAndDoorsLeaveSizesAndPlacesAsTheyWere) {
    GameRun game(R"(
        from C_publicEx import CMultiAnimSet
        from map import *

        class Rider(CMultiAnimSet):
            MoveEnd = Hero.MoveEnd.im_func

        sleeper, hero = CSprite.CreateWithFile('hero.png'), Rider()
        hero.InitWithFile('rider.anim')
        sword = hero.GetAnimByName('sword')

        def Go(name, *nodes):
            manager.EnterScene(scene, name, hero)
            hero.SetParent(manager.GetCurrentMap())
            for node in nodes: manager.GetCurrentMap().AddChild(node)

        def WalkTo(x, scales):
            hero.arrived = False
            manager.GetCurrentMap().WalkTo(hero, x, 115.5, 1.0, None, 0.0)
            for scale in scales: yield manager.DoMapScale(scale)
            while not hero.arrived: yield

        def Play():
            up = [1.5 + i / 40.0 for i in range(1, 61)]
            for i in range(3):
                for x in 305, 115:
                    for frame in WalkTo(x, up + up[-2::-1] + [1.5]): yield
                Go('u')
                yield
                Go('t', sleeper)
            print [[round(v, 2) for v in node.GetPos() + node.GetScale()] for node in hero, sword, sleeper]

        play = Play()
        def Start():
            sleeper.SetPos(200, 60)
            hero.SetPos(115.5, 115.5)
            Go('t', sleeper)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)
        def Loop(time): next(play, None)
    )");
    addMap(game);
    game.resource("Resources/map/imgs/m0001.png", plainPicture(blue));
    game.resource("Resources/map/u.map", "t.lay t.blk t.jmp none t.shl");
    game.resource(
        "Resources/rider.anim",
        setFile({{.files = "hero.png"}, {.kind = 4, .name = "sword", .files = "hero.png", .position = "30 0"}}));
    game.start();
    ASSERT_TRUE(game.waitFor("[[116.0, 116.0, 1.0, 1.0], [30.0, 0.0, 1.0, 1.0], [200.0, 60.0, 1.0, 1.0]]"));
    const Picture picture = screenWith(game, 116, 124, white);
    EXPECT_EQ(picture.count(white), 3 * 8 * 8);
    EXPECT_EQ(picture.at(146, 124), white);
    EXPECT_EQ(picture.at(200, 180), white);
    game.stop();
}

/// Shows "a.tmx" as `world`, with its layer `layer`; each key does the next of `steps`.
static void addTmx(GameRun& game, const std::string& steps, int side, const std::string& layer) {
    // Two tiles, red and blue; the blue one has a green corner at the top left and a white one at the top right.
    Picture picture{64, 32, {}};
    for (int i = 0; i < 64 * 32; ++i) {
        const int x = i % 64, y = i / 64;
        picture.pixels.push_back(x < 32 ? red : y >= 8 ? blue : x < 40 ? green : x >= 56 ? white : blue);
    }
    const std::string size = engine::StringUtils::format(R"( width="%d" height="%d")", side, side);
    game.resource("Resources/tmx/a.png", picture.png())
        .resource("Resources/tmx/a.tmx",
                  R"(<map orientation="orthogonal" tilewidth="32" tileheight="32")" + size +
                      R"(><tileset firstgid="1" tilewidth="32" tileheight="32"><image source="a.png"/></tileset>)" +
                      R"(<layer name="a")" + size + ">" + layer + "</layer></map>")
        .script("steps", "steps = " + steps);
    game.start();
    game.waitFor("ready");
}

static constexpr char showTmx[] = R"(
    from C_object import *
    from steps import steps
    director = CDisplayLinkDirector.GetInstance()
    scene, world = CScene(), CTMXTiledMap('tmx/a.tmx')
    layer = world.GetLayer('a')

    def OnKey(event, pressed, code):
        if pressed: exec steps.pop(0)
    def Start():
        scene.AddChild(world)
        director.AddEventListenerWithFixPriority(CEventListener(3, OnKey), 1)
        director.RunWithScene(scene)
        print 'ready'
    def Loop(time): pass
)";

TEST(TmxMaps, ShowTheirTilesAndWhatScriptsChange) {
    GameRun game(showTmx);
    addTmx(game,
           "['layer.SetTileGID(2, 0, 1)', 'layer.SetTileGID(0xA0000002, 0, 0); layer.RemoveTileAt(1, 1)',"
           " 'layer.GetTileAt(1, 0); layer.SetTileGID(0xA0000002, 1, 0)',"
           " 'layer.GetTileAt(0, 0); layer.SetOpacity(51)']",
           2, R"(<data><tile gid="1"/><tile gid="2"/><tile gid="0"/><tile gid="1"/></data>)");
    Picture picture = screenWith(game, 16, 192, red);
    EXPECT_THAT((std::vector{picture.at(48, 192), picture.at(16, 224), picture.at(48, 224), picture.at(34, 178)}),
                testing::ElementsAre(blue, 0, red, green));
    game.key("a");
    screenWith(game, 16, 224, blue);
    // A quarter turn to the right, as a quad and as a sprite.
    game.key("a");
    picture = screenWith(game, 30, 178, green);
    EXPECT_THAT((std::vector{picture.at(30, 206), picture.at(48, 224)}), testing::ElementsAre(white, 0));
    game.key("a");
    EXPECT_EQ(screenWith(game, 62, 178, green).at(62, 206), white);
    // A tile that becomes a sprite looks as before, and the layer fades both kinds.
    game.key("a");
    picture = screenWith(game, 16, 224, 0x000033);
    EXPECT_THAT((std::vector{picture.at(30, 178), picture.at(30, 206)}), testing::ElementsAre(0x003300, 0x333333));
    game.stop();
}

TEST(TmxMaps, LargeOnesScrollToEveryCorner) {
    // Red but for the last tile, which is number 40,000.
    std::string tiles = R"(<property name="cc_vertexz" value="automatic"/><data>)";
    for (int i = 1; i < 200 * 200; ++i) tiles += R"(<tile gid="1"/>)";
    GameRun game(showTmx);
    addTmx(game, "['world.SetPos(320 - 6400, 0)', 'world.SetScale(0.25); world.SetPos(160 - 1600, 0)']", 200,
           tiles + R"(<tile gid="2"/></data>)");
    screenWith(game, 160, 120, red);
    game.key("a");
    EXPECT_EQ(screenWith(game, 304, 224, blue).at(4, 4), red);
    game.key("a");
    EXPECT_EQ(screenWith(game, 240, 120, 0).at(4, 4), red);
    game.stop();
}

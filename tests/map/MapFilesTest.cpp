#include <gmock/gmock.h>

#include "map/grids/CCKvMapBlock.h"
#include "map/grids/CCKvMapJump.h"
#include "map/mapFiles.h"
#include "map/tiles/MapLayerInfo.h"
#include "support/damage.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace engine;
using namespace std::string_literals;

TEST(BlockGrid, CountsBlocksWithoutWrappingRound) {
    CCKvMapBlock* grid = CCKvMapBlock::create();
    ASSERT_TRUE(grid->loadFromMemory("\3\0\2\0"s + "\0\1\x7f"
                                                   "\0\xfb\xff"s,
                                     14, 14));
    EXPECT_TRUE(grid->isBlocked({1, 0}));
    EXPECT_TRUE(grid->isWalkable({2, 1}));
    EXPECT_FALSE(grid->isWalkable({3, 0}) || grid->isBlocked({3, 0}));
    EXPECT_EQ(grid->getNeighbourMask({0, 0}), 8 + 16);
    grid->addValue({2, 0});
    grid->addValue({3, 0});
    grid->subtractValue({1, 1});
    EXPECT_EQ(grid->getValue({2, 0}), 127);
    EXPECT_EQ(grid->getValue({1, 1}), 0);
    EXPECT_EQ(grid->getValue({0, 1}), 0);
    EXPECT_EQ(grid->positionToCell({-5, 20}), Cell(0, 1));
    EXPECT_EQ(grid->positionToCell({42, 0}), std::nullopt);
}

TEST(Jumps, AreReadAsFarAsTheCountAndTheTriplesGo) {
    const std::pair<const char*, const char*> cases[] = {
        {"2\n6 10 11\r\n5 3 4", "2\n5 3 4\n6 10 11"},
        {"3 5 3 4 6 1", "1\n5 3 4"},
        {"1 5 3 4 6 10 11", "1\n5 3 4"},
        {"2 5 3 4 7 3 4", "1\n7 3 4"},
        {"1 5\t3 4", "0"},
        {"-1 5 3 4", "0"},
    };
    CCKvMapJump* jumps = CCKvMapJump::create();
    for (const auto& [text, written] : cases) {
        jumps->loadFromMemory(text, 14, 14);
        ASSERT_TRUE(jumps->saveToFile(tempFolder() + "jumps"));
        EXPECT_EQ(readFile(tempFolder() + "jumps"), written) << text;
    }
    jumps->setJump({3, 4}, 5);
    jumps->removeJump({3, 4}, 9);
    EXPECT_EQ(jumps->getJump({3, 4}), 5);
    jumps->removeJump({3, 4}, -1);
    EXPECT_EQ(jumps->getJump({3, 4}), -1);
    EXPECT_EQ(jumps->getChildrenCount(), 0);
}

/// "row column width height" of each tile.
static std::string layout(const char* text, bool isGrid) {
    const auto info = MapLayerInfo::parse(text, isGrid);
    if (!info) return "refused";
    std::string result;
    for (const MapLayerTile& tile : info->tiles) {
        result +=
            StringUtils::format("%d %d %d %d;", tile.row, tile.column, tile.horizontal.length, tile.vertical.length);
    }
    return result;
}

TEST(LayerFiles, GiveEachTileItsPlaceAndExtent) {
    EXPECT_EQ(layout("300 356 2 2  128 228 0 a.jpg 278 228 0 b.jpg 128 50 0 c.jpg 278 50", true),
              "0 0 256 256;0 1 44 256;1 0 256 100;");
    EXPECT_EQ(layout("300 256 278 128 0 x.a0001.png 128 128 0 x.a0000.png", false), "0 1 44 256;0 0 256 256;")
        << "in any order";
    EXPECT_EQ(layout("768 512 128 384 0 m0000.jpg 640 384 0 m0002.jpg 384 128 0 m0101.jpg", false),
              "0 0 256 256;0 2 256 256;1 1 256 256;")
        << "with gaps";
    for (const char* text : {"9 9 1 1 0 a.b", "9 9 1 1 0 m0000", "9 9 1 1 0 m00-1.png"}) {
        EXPECT_EQ(layout(text, false), "refused") << text;
    }
    for (const char* text : {"9 9 101 1", "9 9 0 1 1 1 0 m0000.png"}) EXPECT_EQ(layout(text, true), "refused") << text;
}

TEST(MapFiles, SurviveDamage) {
    CCKvMapBlock* grid = CCKvMapBlock::create();
    damage(freeGrid(7, 5), [&](const std::string& bytes) {
        return grid->loadFromMemory(bytes, 14, 14) &&
               grid->getValue({grid->getWidth() - 1, grid->getHeight() - 1}) == 0;
    });
    CCKvMapJump* jumps = CCKvMapJump::create();
    damage("2\n5 3 4\n6 2147483647 11", [&](const std::string& bytes) {
        jumps->loadFromMemory(bytes, 14, 14);
        return jumps->getJumps().size() == 2;
    });
    damage(tileLayer(3, 2), [](const std::string& bytes) { return MapLayerInfo::parse(bytes, false).has_value(); });
    damage("512 2147483647 2 1 128 128 0 a.png 2147483647 -2147483648 0 b.png",
           [](const std::string& bytes) { return MapLayerInfo::parse(bytes, true).has_value(); });
}

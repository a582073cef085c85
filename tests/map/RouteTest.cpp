#include <gmock/gmock.h>

#include "map/CCKvMapSceneManager.h"
#include "map/grids/CCKvMapBlock.h"
#include "map/mapFiles.h"
#include "map/routes/RouteFinder.h"
#include "map/routes/destinations.h"
#include "map/walking/crossedCells.h"

using namespace engine;
using testing::ElementsAre;
using Drawing = std::vector<std::string>;

namespace {

/// Cells have 21 pixels.
class RouteTest : public testing::Test {
protected:
    void draw(const Drawing& drawing) {
        CCKvMapSceneManager::getInstance()->setMapScale(1.5f);
        grid->loadFromMemory(drawnGrid(drawing), 14, 14);
        grid->setScale(1.5f);
    }
    /// The cells of the route from "S" to "T", or to the blocked cell of `target`.
    std::string route(const Drawing& drawing, const Rect* window = nullptr, Cell target = {}) {
        draw(drawing);
        Cell start;
        for (int y = 0; y < std::ssize(drawing); ++y) {
            const std::string& row = drawing[drawing.size() - 1 - y];
            if (row.find('S') != row.npos) start = {int(row.find('S')), y};
            if (row.find('T') != row.npos) target = {int(row.find('T')), y};
        }
        std::vector<Vec2> points;
        if (!RouteFinder(*grid, 1.5f).findPath(at(start), at(target), points, window)) return "none";
        std::string cells;
        for (const Vec2& point : points) cells += StringUtils::format("(%d,%d)", int(point.x / 21), int(point.y / 21));
        return cells;
    }
    Vec2 at(Cell cell) const { return grid->centreOf(cell); }

    RefPtr<CCKvMapBlock> grid = CCKvMapBlock::create();
};

}  // namespace

TEST_F(RouteTest, AreTheOnesThatServersExpect) {
    const std::pair<Drawing, const char*> cases[] = {
        {{"...T", "S..."}, "(3,1)"},
        {{"###T", "###.", "S..."}, "(3,0)(3,2)"},
        {{".T", "S#"}, "(0,1)(1,1)"},  // Not past a corner.
        {{"#T", "S#"}, "none"},
        {{".T.", ".#.", ".S."}, "(0,0)(0,2)(1,2)"},  // Of two equal ways, the left one.
        {{"S.#...#..", ".##.#.#.#", "....#...T"}, "(0,0)(3,0)(3,2)(5,2)(5,0)(8,0)"},
    };
    for (const auto& [drawing, cells] : cases) EXPECT_EQ(route(drawing), cells) << testing::PrintToString(drawing);
}

TEST_F(RouteTest, ABlockedTargetGivesWayToAFreeCellNearby) {
    EXPECT_EQ(route({"S...", "..#.", "...."}, nullptr, {2, 1}), "(3,2)");
    EXPECT_EQ(route({"S..#", ".###", ".###"}, nullptr, {2, 1}), "(2,2)");
    EXPECT_EQ(route({"S.#####"}, nullptr, {5, 0}), "(1,0)");
    EXPECT_EQ(route({"S.#####"}, nullptr, {6, 0}), "none");
    EXPECT_EQ(route({"S#"}, nullptr, {1, 0}), "none");
    EXPECT_EQ(route({"S."}, nullptr, {2, 0}), "none");
}

TEST_F(RouteTest, AWindowLimitsTheSearchAndGrowsToHoldTheStart) {
    const Drawing wall{".......", ".......", "...#...", "S..#.T."};
    const Rect low(0, 0, 140, 50), rightHalf(70, 0, 70, 70);
    EXPECT_EQ(route(wall, &low), "none");
    EXPECT_EQ(route(wall, &rightHalf), route(wall));
}

TEST_F(RouteTest, TheLineOfSightIsABand) {
    draw({"...", ".#.", "..."});
    const RouteFinder finder(*grid, 1.5f);
    EXPECT_TRUE(finder.isLineWalkable({5, 18.5f}, {60, 18.5f}));
    EXPECT_FALSE(finder.isLineWalkable({5, 19.5f}, {60, 19.5f}));
    EXPECT_FALSE(finder.isLineWalkable({43, 5}, {43, 60}));
    EXPECT_TRUE(finder.isLineWalkable({5, 34}, {34, 5}));
    EXPECT_FALSE(finder.isLineWalkable({5, 36}, {36, 5}));
}

TEST_F(RouteTest, LoopsAreCutOut) {
    std::vector<Vec2> points{{1, 1}, {2, 2}, {3, 3}, {2.04f, 2}, {3, 3}, {4, 4}};
    RouteFinder::removeLoops(points);
    EXPECT_THAT(points, ElementsAre(Vec2(1, 1), Vec2(2, 2), Vec2(3, 3), Vec2(4, 4)));
}

TEST_F(RouteTest, DestinationsAvoidBlocks) {
    draw({".......", ".......", ".###...", ".###...", ".###...", "......."});
    const CellRect lowRows{{0, 0}, {6, 3}};
    EXPECT_EQ(nearestWalkablePos(*grid, {50, 50}, 9, nullptr), at({2, 4}));
    EXPECT_EQ(nearestWalkablePos(*grid, {50, 50}, 9, &lowRows), at({4, 2}));
    EXPECT_EQ(nearestWalkablePos(*grid, {50, 50}, 1, nullptr), Vec2(50, 50));
    // The point before the target is blocked.
    EXPECT_EQ(getApproachPos(*grid, at({0, 3}), at({4, 3}), 21), at({3, 4}));
    // The side from which the leader comes is blocked; then all eight are.
    EXPECT_EQ(getFollowerPos(*grid, at({0, 2}), at({4, 2}), 21), at({4, 3}));
    EXPECT_EQ(getFollowerPos(*grid, at({6, 2}), at({2, 2}), 24), at({2, 2}) + Vec2(36, 0));
}

TEST(CrossedCells, FollowTheLine) {
    const auto crossed = [](Vec2 from, Vec2 to) {
        std::vector<Cell> cells;
        getCrossedCells(from, to, cells, 10);
        return cells;
    };
    EXPECT_THAT(crossed({5, 15}, {15, 5}), ElementsAre(Cell(1, 0)));
    EXPECT_THAT(crossed({25, 25}, {5, 5}), ElementsAre(Cell(1, 1), Cell(0, 0)));
    EXPECT_THAT(crossed({5, 5}, {25, 15}), ElementsAre(Cell(1, 0), Cell(1, 1), Cell(2, 1)));
    EXPECT_THAT(crossed({5, 25}, {5, 5}), ElementsAre(Cell(0, 1), Cell(0, 0)));
    EXPECT_THAT(getGapCells({0, 0}, {2, -2}), ElementsAre(Cell(1, 0), Cell(2, 0), Cell(2, -1)));
}

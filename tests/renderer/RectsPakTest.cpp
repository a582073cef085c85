#include "renderer/textures/RectsPak.h"

#include <gtest/gtest.h>

#include <random>

using namespace engine;

namespace {

/// Every rectangle lies in the box, apart from the others, with the sides it was given.
void expectSoundPacking(const RectsPak& packer, const std::vector<std::pair<int, int>>& sizes) {
    const auto& rects = packer.getRectInBox();
    for (size_t i = 0; i < rects.size(); ++i) {
        const PackRect& a = rects[i];
        auto [width, height] = sizes[a.key];
        if (a.rotated) std::swap(width, height);
        EXPECT_EQ(std::pair(a.width, a.height), std::pair(width, height));
        EXPECT_TRUE(a.x >= 0 && a.y >= 0 && a.x + a.width <= packer.getWidth() && a.y + a.height <= packer.getHeight());
        for (size_t j = 0; j < i; ++j) {
            const PackRect& b = rects[j];
            EXPECT_TRUE(a.x + a.width <= b.x || b.x + b.width <= a.x || a.y + a.height <= b.y || b.y + b.height <= a.y);
        }
    }
}

}  // namespace

TEST(RectsPak, TurnsARectangleToFillTheBox) {
    RectsPak packer(64, 64);
    packer.addNewRect(64, 32, 1);
    packer.addNewRect(32, 64, 2);
    packer.addNewRect(100, 1, 3);
    packer.insertRects();
    const auto& placed = packer.getRectInBox();
    ASSERT_EQ(placed.size(), 2u);
    EXPECT_EQ(placed[0].key, 1);
    EXPECT_EQ(placed[0].y, 0);
    EXPECT_TRUE(!placed[0].rotated && placed[1].rotated);
    EXPECT_EQ(placed[1].y, 32);
    EXPECT_EQ(packer.occupancy(), 1);
    ASSERT_EQ(packer.getRectOutBox().size(), 1u) << "too long for the box";
    EXPECT_EQ(packer.getRectOutBox()[0].key, 3);
}

TEST(RectsPak, EveryRulePacksSoundly) {
    std::mt19937 random(1);
    std::vector<std::pair<int, int>> sizes;
    for (int i = 0; i < 60; ++i) sizes.emplace_back(random() % 60 + 1, random() % 30 + 1);
    for (int rule = 0; rule <= 4; ++rule) {
        SCOPED_TRACE(rule);
        RectsPak packer(180, 130);
        packer.setHeuristic(rule);
        for (size_t i = 0; i < sizes.size(); ++i) packer.addNewRect(sizes[i].first, sizes[i].second, i);
        EXPECT_FALSE(packer.testInsert());
        expectSoundPacking(packer, sizes);
        EXPECT_GT(packer.occupancy(), 0.75f);
        EXPECT_EQ(packer.getRectInBox().size() + packer.getTestOutBox().size(), sizes.size());

        const auto isPowerOfTwo = [](int side) { return (side & (side - 1)) == 0; };
        for (const auto search : {&RectsPak::pot2SizeInsert, &RectsPak::pot2SizeQuick}) {
            EXPECT_TRUE((packer.*search)());
            expectSoundPacking(packer, sizes);
            EXPECT_TRUE(isPowerOfTwo(packer.getWidth()) && isPowerOfTwo(packer.getHeight()));
        }
        packer.anySizeInsert();
        expectSoundPacking(packer, sizes);
        EXPECT_EQ(packer.getRectInBox().size(), sizes.size());
        EXPECT_GT(packer.occupancy(), 0.6f);
        EXPECT_EQ(packer.getRectOutBox().size(), sizes.size()) << "searching takes nothing in";
    }
}

TEST(RectsPak, FindsTheBoxOfOneRectangle) {
    RectsPak packer(8, 8);
    packer.addNewRect(30, 100, 1);
    packer.pot2SizeInsert();
    EXPECT_EQ(std::pair(packer.getWidth(), packer.getHeight()), std::pair(128, 32));
    EXPECT_FLOAT_EQ(packer.occupancy(), 3000.f / 4096);
    packer.anySizeInsert();
    EXPECT_EQ(std::pair(packer.getWidth(), packer.getHeight()), std::pair(100, 30));
}

TEST(RectsPak, NothingToPackEndsTheSearch) {
    RectsPak packer(8, 8);
    packer.addNewRect(0, 5, 1);
    packer.addNewRect(-3, 5, 2);
    EXPECT_TRUE(packer.pot2SizeInsert());
    EXPECT_TRUE(packer.pot2SizeQuick());
    packer.anySizeInsert();
    EXPECT_TRUE(packer.getRectInBox().empty());
}

TEST(RectsPak, FarTooMuchForATextureEndsTheSearchToo) {
    RectsPak packer(8, 8);
    for (int i = 0; i < 2100; ++i) packer.addNewRect(1 << 20, 1 << 20, i);
    EXPECT_TRUE(packer.pot2SizeInsert());
    EXPECT_EQ(std::pair(packer.getWidth(), packer.getHeight()), std::pair(1 << 26, 1 << 26));
}

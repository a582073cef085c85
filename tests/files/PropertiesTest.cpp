#include "files/Properties.h"

#include <gtest/gtest.h>

#include <cmath>
#include <fstream>

#include "math/Mat4.h"
#include "math/Quaternion.h"
#include "math/Vec2.h"
#include "math/Vec3.h"
#include "math/Vec4.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

std::unique_ptr<Properties> load(const std::string& text, const std::string& ids = "") {
    const std::string path = tempFolder() + "test.material";
    std::ofstream(path) << text;
    return Properties::createNonRefCounted(path + ids);
}

/// The tree on one line: keyword:id(name=value blocks...)
std::string describe(Properties& block) {
    std::string text = block.getNamespace() + ":" + block.getId() + "(";
    while (const char* name = block.getNextProperty()) text += std::string(name) + "=" + block.getString() + " ";
    while (Properties* child = block.getNextNamespace()) text += describe(*child);
    return text + ")";
}

std::string tree(const std::string& text, const std::string& ids = "") {
    return describe(*load(text, ids));
}

}  // namespace

TEST(Properties, ReadsBlocksHoweverTheyAreWritten) {
    const char* expected = ":(material:m(pass:(shader:(defines=A ))))";
    EXPECT_EQ(tree("material m\n{\n pass\n  {\n   shader\n   {\n    defines = A\n   }\n  }\n }\n"), expected);
    EXPECT_EQ(tree("material m {\npass {\nshader {\ndefines = A\n}\n}\n}"), expected);
    EXPECT_EQ(tree("material m\r\n{\r\npass\r\n{\r\nshader{\r\ndefines=A\r\n}\r\n}\r\n}"), expected);
}

TEST(Properties, ReadsLines) {
    const struct {
        const char *text, *expected;
    } cases[] = {
        {"speed 5\nvisible", ":(speed=5 visible= )"},
        {"a = b = c\n==d=e", ":(a=b = c d=e )"},
        {"// a = 1\n/* b = 2 */\nc = 3\n*/\nd = 4", ":(d=4 )"},
        {"/*\nb = 2 */\nc = 3", ":(c=3 )"},
        {"empty e { }\na = 1", ":(a=1 empty:e())"},
        // A faulty line ends its own block alone; the block's rest then belongs to the one around it.
        {"m {\na =\nb = 1\n}\nc = 2", ":(b=1 m:())"},
        {"", ":()"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(tree(text), expected) << text;
}

TEST(Properties, FindsABlockByItsIds) {
    const char* text = "${v} = 3\nm a {\n}\nm b {\np c {\nx = ${v}\n}\n}";
    EXPECT_EQ(tree(text, "#b/c"), "p:c(x=3 )");
    EXPECT_EQ(load(text, "#b/d"), nullptr);
    EXPECT_EQ(load(text, "#"), nullptr);
    EXPECT_EQ(Properties::createNonRefCounted(""), nullptr);
}

TEST(Properties, BlocksInherit) {
    EXPECT_EQ(tree("s base {\na = 1\nb = 2\nin x {\nc = 3\n}\n}\n"
                   "s heir : base {\nb = 4\nd = 5\nin x {\nc = 6\n}\nin y {\n}\n}"),
              ":(s:base(a=1 b=2 in:x(c=3 ))s:heir(a=1 b=4 d=5 in:x(c=6 )in:y()))");
    // An inherited block keeps the variables of the place it comes from.
    EXPECT_EQ(tree("s heir : base {\n}\ns base {\n${v} = 7\nin x {\nc = ${v}\n}\n}"),
              ":(s:heir(in:x(c=7 ))s:base(in:x(c=7 )))");
}

TEST(Properties, InheritanceCyclesEnd) {
    EXPECT_EQ(tree("s a : b {\nx = 1\n}\ns b : a {\ny = 2\n}"), ":(s:a(x=1 y=2 )s:b(x=1 y=2 ))");
    EXPECT_EQ(tree("s a : a {\nx = 1\n}"), ":(s:a(x=1 ))");
    // A block inside one that its own parent is made from.
    EXPECT_NE(load("x : h {\n}\np p : q {\n}\nq q : z {\nh h : p {\n}\n}\nz z {\nk = 1\n}"), nullptr);
}

TEST(Properties, VariablesReachInward) {
    const auto root = load("${v} = 1\nm {\n${v} = 3\n${w} = 4\nx = ${v}\ny = ${none}\n}");
    Properties* block = root->getNextNamespace();
    EXPECT_EQ(block->getInt("x"), 3);
    EXPECT_EQ(block->getFloat("${w}"), 4);
    EXPECT_STREQ(block->getString("y", "default"), "default");
    EXPECT_STREQ(root->getString("${v}"), "3");
    EXPECT_EQ(root->getString("${w}"), nullptr);
}

TEST(Properties, TellsTheTypeOfAValue) {
    const struct {
        const char* value;
        Properties::Type type;
    } cases[] = {
        {"12", Properties::NUMBER},    {"-3.5", Properties::NUMBER},      {"7.", Properties::NUMBER},
        {"1.2.3", Properties::STRING}, {"-.5", Properties::STRING},       {"1e3", Properties::STRING},
        {"1,2", Properties::VECTOR2},  {"1,2,3", Properties::VECTOR3},    {"a,b,c,d", Properties::VECTOR4},
        {"-", Properties::STRING},     {"1,2,3,4,5", Properties::STRING}, {",,,,,,,,,,,,,,,", Properties::MATRIX},
    };
    for (const auto& [value, type] : cases) {
        EXPECT_EQ(load(std::string("x = ") + value)->getType("x"), type) << value;
    }
    EXPECT_EQ(load("")->getType("x"), Properties::NONE);
}

TEST(Properties, ReadsTypedValues) {
    const auto root = load(
        "flag = true\nyes = yes\nv = 1, 2,3\nred = #ff0000\nclear = #ff000080\nplain = ff0000\n"
        "turn = 0,0,1,90\nm = 1,2,3,4,5,6,7,8,9,10,11,12,13,14,15,16");
    EXPECT_TRUE(root->getBool("flag"));
    EXPECT_FALSE(root->getBool("yes", true));
    EXPECT_TRUE(root->getBool("none", true));
    EXPECT_EQ(root->getInt("flag"), 0);

    Vec2 two;
    Vec3 three(9, 9, 9);
    Vec4 four;
    EXPECT_TRUE(root->getVec3("v", &three));
    EXPECT_EQ(three, Vec3(1, 2, 3));
    EXPECT_FALSE(root->getVec4("v", &four));
    EXPECT_TRUE(root->getVec2("v", &two));
    EXPECT_TRUE(root->getColor("red", &three));
    EXPECT_EQ(three, Vec3(1, 0, 0));
    EXPECT_TRUE(root->getColor("clear", &four));
    EXPECT_EQ(four, Vec4(1, 0, 0, 128 / 255.0f));
    EXPECT_FALSE(root->getColor("plain", &three));
    EXPECT_EQ(three, Vec3::ZERO);

    Quaternion turn;
    EXPECT_TRUE(root->getQuaternion("turn", &turn));
    EXPECT_NEAR(turn.z, std::sqrt(0.5f), 1e-6);
    Mat4 matrix;
    EXPECT_TRUE(root->getMat4("m", &matrix));
    EXPECT_EQ(matrix.m[4], 5);
    EXPECT_FALSE(root->getMat4("v", &matrix));
    EXPECT_TRUE(matrix.isIdentity());
}

TEST(Properties, FindsFilesInTheFoldersAround) {
    const auto root = load("m {\nimage = test.material\nother = none.png\n}");
    Properties* block = root->getNextNamespace();
    root->setDirectoryPath(tempFolder());
    std::string path = "before";
    EXPECT_FALSE(block->getPath("other", &path));
    EXPECT_EQ(path, "before");
    EXPECT_TRUE(block->getPath("image", &path));
    EXPECT_EQ(path, tempFolder() + "test.material");
}

TEST(Properties, GivesUpATextThatNestsWithoutEnd) {
    std::string text = "first = 1\n";
    for (int i = 0; i < 200'000; ++i) text += "a {\n";
    EXPECT_EQ(load(text)->getInt("first"), 1);
}

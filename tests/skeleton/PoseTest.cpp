#include "Figure.h"

using namespace engine;
using namespace engine::spine;
using testing::ElementsAre;

TEST(Bones, InheritAsMuchAsTheyAskFor) {
    const Figure figure(R"('bones': [
        {'name': 'root', 'x': 10, 'rotation': 90, 'scaleX': 2, 'scaleY': 3},
        {'name': 'all', 'parent': 'root', 'x': 1, 'y': 1},
        {'name': 'turn', 'parent': 'root', 'x': 1, 'y': 1, 'inheritScale': 0},
        {'name': 'size', 'parent': 'root', 'x': 1, 'y': 1, 'inheritRotation': false},
        {'name': 'none', 'parent': 'root', 'x': 1, 'y': 1, 'inheritRotation': 0, 'inheritScale': 0},
        {'name': 'sheared', 'x': 7, 'y': 2, 'shearX': 90, 'shearY': 90, 'scaleY': 4}])");
    const struct {
        const char* name;
        Vec2 x, y;
    } cases[] = {{"all", {0, 2}, {-3, 0}},
                 {"turn", {0, 1}, {-1, 0}},
                 {"size", {2, 0}, {0, 3}},
                 {"none", {1, 0}, {0, 1}},
                 {"sheared", {0, 1}, {-4, 0}}};
    for (const auto& [name, x, y] : cases) {
        SCOPED_TRACE(name);
        EXPECT_THAT(figure.bone(name).world.origin, IsAt(7, 2));
        EXPECT_THAT(figure.bone(name).world.xAxis, IsAt(x.x, x.y));
        EXPECT_THAT(figure.bone(name).world.yAxis, IsAt(y.x, y.y));
    }
}

TEST(Constraints, TwoBonesReachForTheirTarget) {
    const struct {
        std::string upper, target, constraint;
        std::optional<Vec2> joint;
        Vec2 tip;
    } cases[] = {
        {"", "'x': 10, 'y': 10", "", Vec2(10, 0), {10, 10}},
        {"", "'x': 10, 'y': 10", ", 'bendPositive': 0", Vec2(0, 10), {10, 10}},
        {"", "'y': 50", "", Vec2(0, 10), {0, 20}},
        {"", "'y': 50", ", 'mix': 0.5", Vec2(7.07f, 7.07f), {14.14f, 14.14f}},
        {", 'scaleY': 1.5", "'x': 3, 'y': 14", "", std::nullopt, {3, 14}},
    };
    for (const auto& [upper, target, constraint, joint, tip] : cases) {
        SCOPED_TRACE(upper + target + constraint);
        const Figure figure("'bones': [{'name': 'upper'" + upper + "}, {'name': 'target', " + target + R"(},
            {'name': 'lower', 'parent': 'upper', 'x': 10, 'length': 10}, {'name': 'tip', 'parent': 'lower', 'x': 10}],
            'ik': [{'bones': ['upper', 'lower'], 'target': 'target')" +
                            constraint + "}]");
        if (joint) {
            EXPECT_THAT(figure.bone("lower").world.origin, IsAt(joint->x, joint->y));
        }
        EXPECT_THAT(figure.bone("tip").world.origin, IsAt(tip.x, tip.y));
        EXPECT_EQ(figure.bone("upper").pose.rotation, 0);
    }
}

TEST(Constraints, CarryAlongWhatEarlierOnesHaveMoved) {
    const Figure figure(R"('bones': [{'name': 'body'}, {'name': 'eye', 'parent': 'body'}, {'name': 'fly', 'y': 5},
            {'name': 'horse', 'x': 100, 'rotation': 90, 'scaleX': 3}],
        'ik': [{'bones': ['eye'], 'target': 'fly'}],
        'transform': [{'bone': 'body', 'target': 'horse', 'x': 2, 'translateMix': 0.5, 'scaleMix': 0.5, 'shearY': 30}])");
    EXPECT_THAT(figure.bone("body").world.origin, IsAt(50, 3));
    EXPECT_THAT(figure.bone("body").world.xAxis, IsAt(0, 2));
    EXPECT_THAT(figure.bone("eye").world.xAxis, IsAt(-0.866, -0.5)) << "the body's sheared y axis";
}

TEST(Timelines, FollowTheirKeysAndCurves) {
    Figure figure(
        R"('bones': [{'name': 'a', 'x': 5, 'rotation': 10, 'scaleX': 2}], 'slots': [{'name': 's', 'bone': 'a'}],
        'animations': {'x': {'slots': {'s': {'color': [{'color': 'ff000000'}, {'time': 4, 'color': '000000ff'}]}},
            'bones': {'a': {
                'rotate': [{'time': 1, 'angle': 170}, {'time': 3, 'angle': -170}],
                'scale': [{'x': 3, 'y': 1, 'curve': 'stepped'}, {'time': 3, 'x': 4, 'y': 1}],
                'translate': [{'curve': [1, 0, 1, 0]}, {'time': 4, 'x': 100}]}}}})");
    const BonePose& pose = figure.bone("a").pose;
    figure.poseAt(0.5f);
    EXPECT_EQ(pose.rotation, 10) << "before the first key";
    figure.poseAt(2);
    EXPECT_FLOAT_EQ(pose.rotation, 190) << "the shorter way";
    EXPECT_EQ(pose.scale.x, 6);
    EXPECT_THAT(figure.skeleton.slots[0].color, ElementsAre(0.5f, 0, 0, 0.5f));
    figure.poseAt(3.5f);
    EXPECT_NEAR(pose.position.x, 5 + 12.5, 0.01) << "the middle of the curve is (0.875, 0.125)";
    figure.poseAt(9);
    EXPECT_EQ(pose.position.x, 105);
    EXPECT_EQ(pose.scale.x, 8);
    EXPECT_EQ(figure.data->animations[0].duration, 4);
}

TEST(Timelines, ChangeTheDrawOrder) {
    Figure figure(R"('bones': [{'name': 'r'}],
        'slots': [{'name': 'A', 'bone': 'r'}, {'name': 'B', 'bone': 'r'}, {'name': 'C', 'bone': 'r'}, {'name': 'D', 'bone': 'r'}],
        'animations': {'x': {'draworder': [{'offsets': [{'slot': 'B', 'offset': 2}]},
            {'time': 1, 'offsets': [{'slot': 'D', 'offset': -3}, {'slot': 'A', 'offset': 2}]}, {'time': 2}]}})");
    const std::vector<size_t> orders[] = {{0, 2, 3, 1}, {3, 1, 0, 2}, {0, 1, 2, 3}};
    for (int time = 0; time < 3; ++time) {
        figure.poseAt(time);
        EXPECT_EQ(figure.skeleton.drawOrder, orders[time]);
    }
}

TEST(Meshes, FollowTheirBonesTheirDeformsAndTheSkin) {
    Figure figure(R"('bones': [{'name': 'a', 'x': 10}, {'name': 'b', 'y': 20}],
        'slots': [{'name': 'plain', 'bone': 'a', 'attachment': 'red'}, {'name': 'weighted', 'bone': 'a', 'attachment': 'red'}],
        'skins': {
            'linked': {'plain': {'red': {'type': 'linkedmesh', 'parent': 'red', 'path': 'blue'}}},
            'stiff': {'plain': {'red': {'type': 'linkedmesh', 'parent': 'red', 'ffd': 0}}},
            'default': {'plain': {'red': {'type': 'mesh', 'uvs': [0, 0, 1, 1], 'vertices': [1, 2, 3, 4]}},
                'weighted': {'red': {'type': 'weightedmesh', 'uvs': [0, 0, 1, 1],
                                     'vertices': [2, 0, 0, 0, 0.5, 1, 2, 0, 0.5, 9, 1, 1, 1, 1, 0]}}}},
        'animations': {'x': {'ffd': {'default': {
            'plain': {'red': [{}, {'time': 2, 'offset': 3, 'vertices': [10, 99, 99]}]},
            'weighted': {'red': [{'offset': 2, 'vertices': [4]}]}}}}})");
    EXPECT_THAT(figure.mesh(1), ElementsAre(IsAt(6, 10), IsAt(1, 21)));
    figure.poseAt(1);
    EXPECT_THAT(figure.mesh(0), ElementsAre(IsAt(11, 2), IsAt(13, 9)));
    EXPECT_THAT(figure.mesh(1)[0], IsAt(8, 10));

    EXPECT_FALSE(figure.skeleton.setSkin("unknown"));
    for (const auto& [skin, path, y] : {std::tuple("linked", "blue", 9), {"stiff", "red", 4}}) {
        ASSERT_TRUE(figure.skeleton.setSkin(skin));
        figure.poseAt(1);
        EXPECT_EQ(figure.skeleton.slots[0].attachment->path, path);
        EXPECT_THAT(figure.mesh(0)[1], IsAt(13, y));
        EXPECT_TRUE(figure.skeleton.slots[1].attachment) << "from the default skin";
    }
}

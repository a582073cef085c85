#include <bit>
#include <cstring>

#include "Figure.h"
#include "skeleton/runtime/AnimationState.h"
#include "support/damage.h"

using namespace engine;
using namespace engine::spine;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

/// A whole number is a varint, which below 128 is a byte too.
std::string item(int number) {
    std::string bytes;
    auto rest = static_cast<uint32_t>(number);
    for (; rest >= 0x80; rest >>= 7) bytes += static_cast<char>(rest | 0x80);
    return bytes + static_cast<char>(rest);
}
std::string item(double number) {
    const auto bits = std::bit_cast<uint32_t>(static_cast<float>(number));
    return {static_cast<char>(bits >> 24), static_cast<char>(bits >> 16), static_cast<char>(bits >> 8),
            static_cast<char>(bits)};
}
std::string item(const char* text) {
    return item(static_cast<int>(std::strlen(text)) + 1) + text;
}
std::string item(const std::string& bytes) {
    return bytes;
}
std::string items(const auto&... values) {
    return (item(values) + ...);
}

/// Has one of everything, and what only an editor needs.
struct BinarySkeleton {
    int slotBone = 1, lastTriangleIndex = 2, slotTimeline = 4, drawOrderOffset = -1;
    const char* picture = "red";

    // clang-format off
    std::string bytes() const {
        const std::string white = "\xFF\xFF\xFF\xFF", uvs = items(3, 0., 0., 1., 0., 0., 1.);
        const std::string triangle = items(3, 0, 0, 0, 1, 0, lastTriangleIndex), editor = items(3, 1, 0, 0, 9., 9.);
        const std::string weight = items(1., 1., 10., 20., 1.);
        return items("", "3.4.02", 40., 50., 1, "pictures/",
            2, "root", 0., 1., 2., 1., 1., 0., 0., 0., 1, 1, white,
               "arm", 0, 0., 5., 0., 1., 1., 0., 0., 7., 1, 0, white,
            1, "aim", 1, 1, 0, 0., std::string("\xFF"),
            1, "copy", 1, 0, 0., 0., 0., 0., 0., 0., 0., 0., 0., 0.,
            2, "body", 0, white, picture, 0, "hand", slotBone, std::string("\x33\x00\x00\xFF", 4), "mesh", 3,
            2, 0, 3, picture, 0, 0, 0, 90., 3., 4., 1., 1., 64., 32., white,
                     "box", 0, 1, 2, 1., 2., white,
                     "future", 0, 6,
               1, 1, "mesh", 0, 2, "green", white, uvs, triangle, 0., 0., 1., 0., 0., 1., editor,
            2, "empty", 0,
               "bent", 1, 1, 1, "mesh", 0, 5, "blue", white, uvs, triangle, weight, weight, weight, editor,
            1, "hit", 150, 0.5, "ouch",
            1, "all",
               1, 0, 2, slotTimeline, 2, 0., "box", 1., 0,
                        5, 2, 0., white, 1, 1., white,
               1, 0, 1, 1, 2, 0., 0., 0., 2, 0., 0., 1., 1., 2., 100., 0.,
               1, 0, 1, 0., 0., 1,
               1, 0, 1, 0., 0., 0., 0., 0.,
               1, 0, 1, 1, 1, "mesh", 1, 0., 2, 4, 10., 20.,
               1, 0., 1, 1, drawOrderOffset,
               1, 3., 0, 13, 1.5, 0);
    }
    // clang-format on
};

std::string errorOf(ReadSkeletonData read, const std::string& content) {
    SkeletonReader reader{testAtlas()};
    return read(reader, content) ? "" : reader.error;
}

/// Reads the file, and does all that a node would do with it.
bool readAndPlay(ReadSkeletonData read, const std::string& content) {
    SkeletonReader reader{testAtlas()};
    auto data = read(reader, content);
    if (!data) return false;
    Figure figure(std::move(data));
    AnimationState state;
    for (const Skin& skin : figure.data->skins) {
        figure.skeleton.setSkin(skin.name);
        for (const AnimationData& animation : figure.data->animations) state.setAnimation(0, animation, true);
        for (int i = 0; i < 4; ++i) state.step(figure.skeleton, 0.7f);
        figure.skeleton.updateWorldTransforms();
        for (const size_t slot : figure.skeleton.drawOrder) {
            if (figure.skeleton.slots.at(slot).attachment) figure.mesh(slot);
        }
    }
    return true;
}

}  // namespace

TEST(Atlases, TellWherePicturesLie) {
    const std::string text =
        "\r\n a.png \r\nfilter: Nearest, Nearest\r\nsize: 9,9\r\nplain\r\n xy: 1, 2\r\n size: 3, 4\r\n\r\n"
        "b.png\nsize: 5, 5\nfilter: Linear,Nearest\nhair/front\n rotate: true\n xy: 100, 200\n size: 10, 20\n"
        " orig: 30, 40\n offset: 1, 2\n index: -1";
    Atlas atlas;
    ASSERT_TRUE(atlas.read(text));
    EXPECT_THAT(atlas.getPages(), ElementsAre(testing::FieldsAre("a.png", true), testing::FieldsAre("b.png", false)));
    EXPECT_THAT(atlas.findRegion("plain")->toPage({3, 4}), IsAt(4, 6));
    const AtlasRegion& turned = *atlas.findRegion("hair/front");
    EXPECT_EQ(turned.page, 1u);
    EXPECT_THAT(turned.toPage({1, 18}), IsAt(100, 210)) << "the upper left corner lies at the lower left";
    EXPECT_THAT(turned.toPage({11, 38}), IsAt(120, 200));
    EXPECT_FALSE(atlas.read("a.png\nregion\nxy: 1, 2\n"));
    damage(text, [&](const std::string& bytes) { return atlas.read(bytes); });
}

TEST(BinarySkeletons, AreReadWithTheirScale) {
    const std::string bytes = BinarySkeleton().bytes();
    EXPECT_EQ(spSkeletonBinary_readVersion3_2_01(bytes), "3.4.02");
    SkeletonReader reader{testAtlas(), 2};
    auto data = spSkeletonBinary_readSkeletonData3_2_01(reader, bytes);
    ASSERT_TRUE(data) << reader.error;
    Figure figure(std::move(data));
    const Slot &body = figure.skeleton.slots[0], &hand = figure.skeleton.slots[1];
    EXPECT_THAT(figure.bone("arm").world.origin, IsAt(12, 4));
    EXPECT_EQ(figure.data->ikConstraints[0].bendDirection, -1);
    EXPECT_THAT(body.attachment->toBoneSpace({0, 10}), IsAt(-4, 8));
    EXPECT_EQ(hand.data->blend, SlotData::Blend::SCREEN);
    EXPECT_FLOAT_EQ(hand.color[0], 0.2f);
    EXPECT_EQ(figure.data->events[0].intValue, 75);
    EXPECT_THAT(figure.data->animations[0].events, ElementsAre(testing::FieldsAre("hit", -7, 1.5f, "ouch", 3)));

    figure.poseAt(1);
    EXPECT_EQ(body.attachment, nullptr);
    EXPECT_THAT(figure.skeleton.drawOrder, ElementsAre(1, 0));
    EXPECT_THAT(figure.mesh(1), ElementsAre(IsAt(112, 4), IsAt(114, 4), IsAt(132, 46)));
    ASSERT_TRUE(figure.skeleton.setSkin("bent"));
    EXPECT_THAT(figure.mesh(1)[0], IsAt(132, 44));
}

TEST(BinarySkeletons, SayWhatIsWrong) {
    const std::pair<BinarySkeleton, const char*> cases[] = {
        {{.slotBone = 2}, "Index outside its list: bone"},
        {{.lastTriangleIndex = 3}, "Index outside its list: triangle"},
        {{.slotTimeline = 3}, "Invalid timeline type for a slot: body"},
        {{.drawOrderOffset = 1}, "Index outside its list: draw order"},
        {{.picture = "pink"}, "Region not found: pink"},
    };
    for (const auto& [file, error] : cases)
        EXPECT_EQ(errorOf(spSkeletonBinary_readSkeletonData3_2_01, file.bytes()), error);
    const std::string whole = BinarySkeleton().bytes();
    for (size_t size = 0; size < whole.size(); ++size) {
        EXPECT_NE(errorOf(spSkeletonBinary_readSkeletonData3_2_01, whole.substr(0, size)), "") << size;
    }
    damage(whole, [](const std::string& bytes) { return readAndPlay(spSkeletonBinary_readSkeletonData3_2_01, bytes); });
}

TEST(JsonSkeletons, SayWhatIsWrong) {
    const std::string slot = "'slots': [{'name': 's', 'bone': 'a'}], ",
                      skin = slot + "'skins': {'default': {'s': {'red': ";
    const std::pair<std::string, const char*> cases[] = {
        {"'ik': [{'bones': ['x']}]", "IK bone not found: x"},
        {"'transform': [{'bone': 'a', 'target': 'x'}]", "Target bone not found: x"},
        {"'slots': [{'bone': 'x'}]", "Slot bone not found: x"},
        {skin + "{'type': 'weightedlinkedmesh'}}}}", "Unknown attachment type: weightedlinkedmesh"},
        {skin + "{'path': 'x'}}}}", "Region not found: x"},
        {skin + "{'type': 'linkedmesh', 'parent': 'red', 'skin': 'x'}}}}", "Skin not found: x"},
        {skin + "{'type': 'linkedmesh', 'parent': 'x'}}}}", "Parent mesh not found: x"},
        {skin + "{'type': 'mesh', 'uvs': [0, 0], 'triangles': [65536]}}}}", "Index outside its list: triangle"},
        {skin + "{'type': 'mesh', 'uvs': [0, 0], 'vertices': [1, 1, 0, 0, 1]}}}}", "Index outside its list: bone"},
        {"'animations': {'x': {'bones': {'a': {'flip': []}}}}", "Invalid timeline type for a bone: flip"},
        {"'animations': {'x': {'events': [{'name': 'x'}]}}", "Event not found: x"},
        {"'animations': {'x': {'ffd': {'no': {'s': {'x': []}}}}}", "Attachment not found: x"},
        {slot + "'animations': {'x': {'drawOrder': [{'offsets': [{'slot': 's'}, {'slot': 's'}]}]}}",
         "A draw order uses"},
        {"'deep': " + std::string(200000, '['), "Invalid skeleton JSON: "},
    };
    for (const auto& [members, error] : cases) {
        const std::string text = skeletonJson("'bones': [{'name': 'a'}], " + members);
        EXPECT_THAT(errorOf(spSkeletonJson_readSkeletonData3_2_01, text), StartsWith(error));
    }
}

TEST(JsonSkeletons, OfTheNewerVersionHaveTheirOwnKeys) {
    const std::string text =
        skeletonJson(R"('bones': [{'name': 'a'}, {'name': 'b', 'parent': 'a', 'x': 1, 'length': 2}, {'name': 'c'}],
        'ik': [{'name': 'k', 'bones': ['a', 'b'], 'target': 'c'}], 'transform': [{'bones': ['a', 'b'], 'target': 'c'}],
        'path': [{'name': 'p'}], 'slots': [{'name': 's', 'bone': 'a', 'attachment': 'red', 'color': 'ggff0080'}],
        'skins': {'default': {'s': {'way': {'type': 'path'},
            'red': {'type': 'mesh', 'uvs': [0, 0, 1, 1], 'triangles': [0, 1, 1], 'vertices': [1, 1, 2, 3, 1, 1, 0, 2, 3, 1]}}}},
        'animations': {'x': {'paths': {'p': {}}, 'ik': {'k': [{'mix': 0, 'curve': [0, 1, 0, 1]}, {'time': 1}]},
            'drawOrder': [{'offsets': [{'slot': 's', 'offset': 0}]}],
            'deform': {'default': {'s': {'red': [{'time': 2, 'offset': 1, 'vertices': [1, 2]}]}}}}})",
                     "3.4.02");
    EXPECT_EQ(spSkeletonJson_readVersion3_2_01(text), "3.4.02");
    SkeletonReader reader{testAtlas()};
    const auto data = spSkeletonJson_readSkeletonData3_4_02(reader, text);
    ASSERT_TRUE(data) << reader.error;
    EXPECT_THAT(data->transformConstraints[0].bones, ElementsAre(0, 1));
    EXPECT_EQ(data->animations[0].duration, 2);
    EXPECT_THAT(data->slots[0].color, ElementsAre(-1, 1, 0, 128 / 255.0f));
    EXPECT_EQ(errorOf(spSkeletonJson_readSkeletonData3_2_01, text), "Transform bone not found: ");
    damage(text, [](const std::string& bytes) { return readAndPlay(spSkeletonJson_readSkeletonData3_4_02, bytes); });
}

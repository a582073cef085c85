#include "Figure.h"
#include "skeleton/runtime/AnimationState.h"

using namespace engine::spine;

namespace {

/// Both animations take a second: "walk" from 0 to 8 with events at its ends, "far" stays at 100.
class Tracks : public testing::Test {
protected:
    void SetUp() override {
        state.listener = [this](const TrackReport& report) {
            static const char* kinds[] = {"start", "end", "complete"};
            heard += report.event ? report.event->name : kinds[report.kind] + (":" + report.entry.animation->name);
            heard += report.loopCount ? std::to_string(report.loopCount) + " " : " ";
        };
    }
    /// What was reported since the last time.
    std::string after(int steps, float seconds = 0.25f) {
        for (int i = 0; i < steps; ++i) state.step(figure.skeleton, seconds);
        return std::exchange(heard, {});
    }
    float x() const { return figure.bone("a").pose.position.x; }

    Figure figure{R"('bones': [{'name': 'a'}], 'events': {'first': {}, 'last': {}}, 'animations': {
        'walk': {'bones': {'a': {'translate': [{}, {'time': 1, 'x': 8}]}}, 'events': [{'name': 'first'}, {'name': 'last', 'time': 0.9}]},
        'far': {'bones': {'a': {'translate': [{'x': 100}, {'time': 1, 'x': 100}]}}}})"};
    const AnimationData &walk = figure.data->animations[0], &far = figure.data->animations[1];
    AnimationState state;
    std::string heard;
};

}  // namespace

TEST_F(Tracks, ALoopReportsItsEventsAcrossItsEnd) {
    state.setAnimation(0, walk, true);
    EXPECT_EQ(after(1, 0.75f), "start:walk first ");
    EXPECT_EQ(after(1, 0.5f), "last first complete:walk1 ");
    EXPECT_EQ(x(), 2);
    EXPECT_EQ(after(3), "last first complete:walk2 ");
    EXPECT_EQ(after(1), "");
}

TEST_F(Tracks, QueuedEntriesFollowEachOtherAndTheLastIsCleared) {
    const std::weak_ptr<TrackEntry> first = state.addAnimation(3, walk, false, 5);
    state.addAnimation(3, far, true, 0);
    state.addAnimation(3, far, false, 0.5f);
    EXPECT_EQ(after(4), "start:walk first last complete:walk1 ");
    EXPECT_EQ(after(2), "end:walk start:far ");
    EXPECT_TRUE(first.expired());
    EXPECT_EQ(after(4), "end:far start:far complete:far1 ");
    EXPECT_EQ(after(2), "end:far ");
    EXPECT_TRUE(state.getTracks()[3].empty());
    EXPECT_EQ(x(), 100) << "nothing returns by itself";
    EXPECT_FALSE(state.setAnimation(256, walk, false));
}

TEST_F(Tracks, SettingDropsTheQueueAndFadesOverTheSilentOldEntry) {
    state.setMix(walk, far, 1);
    state.setAnimation(0, walk, true);
    state.addAnimation(0, walk, true, 0);
    after(2);
    state.setAnimation(0, far, true);
    EXPECT_EQ(after(1), "end:walk start:far ");
    EXPECT_FLOAT_EQ(x(), 6 + (100 - 6) / 4.0f);
    EXPECT_EQ(after(4), "complete:far1 ");
    EXPECT_EQ(x(), 100);
}

TEST_F(Tracks, HigherOnesComeLast) {
    state.setAnimation(1, walk, true);
    state.setAnimation(0, far, true);
    after(1);
    EXPECT_EQ(x(), 2);
}

TEST_F(Tracks, BackwardsLoopsWrapAndOthersStopInSilence) {
    for (const auto& [loop, expected] : {std::pair(true, 6), {false, 0}}) {
        state.setAnimation(0, walk, loop);
        after(1);
        EXPECT_EQ(after(2, -0.25f), "");
        EXPECT_EQ(x(), expected);
    }
}

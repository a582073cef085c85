#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

#include "skeleton/readers/SkeletonReader.h"
#include "skeleton/runtime/Skeleton.h"
#include "support/animationFiles.h"

inline const engine::spine::Atlas& testAtlas() {
    static const engine::spine::Atlas atlas = [] {
        engine::spine::Atlas read;
        read.read(sheetAtlas);
        return read;
    }();
    return atlas;
}

/// A skeleton without a node.
struct Figure {
    explicit Figure(std::unique_ptr<engine::spine::SkeletonData> read) : data(std::move(read)), skeleton(*data) {}
    explicit Figure(const std::string& members) : Figure(fromJson(members)) {}

    static std::unique_ptr<engine::spine::SkeletonData> fromJson(const std::string& members) {
        engine::spine::SkeletonReader reader{testAtlas()};
        auto data = engine::spine::spSkeletonJson_readSkeletonData3_2_01(reader, skeletonJson(members));
        if (!data) throw std::runtime_error(reader.error);
        return data;
    }

    /// As the first animation has it at this time.
    void poseAt(float time) {
        for (const auto& timeline : data->animations.at(0).timelines) timeline.apply(skeleton, time, 1);
        skeleton.updateWorldTransforms();
    }
    const engine::spine::Bone& bone(const std::string& name) const {
        return skeleton.bones.at(engine::spine::indexOfName(data->bones, name).value());
    }
    std::vector<engine::Vec2> mesh(size_t slot) const {
        std::vector<engine::Vec2> vertices;
        skeleton.placeMesh(skeleton.slots.at(slot), [&](size_t, const engine::Vec2& at) { vertices.push_back(at); });
        return vertices;
    }

    std::unique_ptr<engine::spine::SkeletonData> data;
    engine::spine::Skeleton skeleton;
};

MATCHER_P2(IsAt, x, y, "") {
    *result_listener << "(" << arg.x << ", " << arg.y << ")";
    return std::fabs(arg.x - x) < 0.02 && std::fabs(arg.y - y) < 0.02;
}

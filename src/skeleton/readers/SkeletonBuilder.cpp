#include "skeleton/readers/SkeletonBuilder.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace engine::spine {

namespace {

struct ReadFailure : std::runtime_error {
    using runtime_error::runtime_error;
};

}  // namespace

std::unique_ptr<SkeletonData> SkeletonBuilder::build() {
    _reader.error.clear();
    try {
        readAll();
    } catch (const ReadFailure& failure) {
        _reader.error = failure.what();
        return nullptr;
    }
    return std::move(_data);
}

void SkeletonBuilder::fail(std::string_view message, std::string_view name) {
    throw ReadFailure(std::string(message).append(name));
}

size_t SkeletonBuilder::checkIndex(int64_t index, size_t count, const char* what) {
    if (index < 0 || static_cast<size_t>(index) >= count) fail("Index outside its list: ", what);
    return static_cast<size_t>(index);
}

// --- Attachments ---

Attachment& SkeletonBuilder::addAttachment(Attachment::Type type, const std::string& name, const std::string& path) {
    Attachment& attachment = _data->attachments.emplace_back();
    attachment.type = type;
    attachment.index = _data->attachments.size() - 1;
    attachment.name = name;
    if (type != Attachment::Type::REGION && type != Attachment::Type::MESH) return attachment;
    attachment.path = path;
    attachment.region = _reader.atlas.findRegion(path);
    if (!attachment.region) fail("Region not found: ", path);
    return attachment;
}

void SkeletonBuilder::addWeight(Geometry& mesh, float bone, const Vec2& point, float share) const {
    const int64_t index = std::fabs(bone) < 1e9f ? static_cast<int64_t>(bone) : -1;
    mesh.weights.push_back({checkIndex(index, _data->bones.size(), "bone"), share});
    mesh.points.push_back(point * _scale);
    ++mesh.weightCounts.back();
}

void SkeletonBuilder::addTriangleIndex(Geometry& mesh, int64_t index) {
    const size_t reachable = std::min<size_t>(mesh.uvs.size(), UINT16_MAX + 1);
    mesh.triangles.push_back(static_cast<uint16_t>(checkIndex(index, reachable, "triangle")));
}

// --- Animations ---

Timeline SkeletonBuilder::deformTimeline(const Skin* skin, size_t slot, std::string_view attachmentName) {
    const Attachment* mesh = skin ? skin->find(slot, attachmentName) : nullptr;
    if (!mesh) fail("Attachment not found: ", attachmentName);
    return {.kind = Timeline::Kind::DEFORM, .target = slot, .mesh = mesh};
}

Timeline::Move SkeletonBuilder::drawOrderMove(size_t slot, int64_t offset) const {
    return {slot, checkIndex(static_cast<int64_t>(slot) + offset, _data->slots.size(), "draw order")};
}

void SkeletonBuilder::addDrawOrderKey(Timeline& timeline, float time, std::vector<Timeline::Move> moves) {
    for (const auto field : {&Timeline::Move::place, &Timeline::Move::slot}) {
        std::ranges::sort(moves, {}, field);
        if (std::ranges::adjacent_find(moves, {}, field) != moves.end())
            fail("A draw order uses a slot or place twice");
    }
    timeline.keys.push_back({time});
    timeline.moves.push_back(std::move(moves));
}

void SkeletonBuilder::addTimeline(AnimationData& animation, Timeline timeline) {
    if (timeline.keys.empty()) return;
    animation.duration = std::max(animation.duration, timeline.keys.back().time);
    animation.timelines.push_back(std::move(timeline));
}

void SkeletonBuilder::addEvent(AnimationData& animation, EventData event) {
    animation.duration = std::max(animation.duration, event.time);
    animation.events.push_back(std::move(event));
}

}  // namespace engine::spine

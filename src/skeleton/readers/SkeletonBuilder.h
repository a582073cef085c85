#pragma once

#include <cstdint>

#include "skeleton/readers/SkeletonReader.h"

namespace engine::spine {

/// What the readers of both formats do alike. Every place in a list is checked here, so that playing needs no checks.
class SkeletonBuilder {
public:
    explicit SkeletonBuilder(SkeletonReader& reader) : _scale(reader.scale), _reader(reader) {}
    virtual ~SkeletonBuilder() = default;

    /// Null, with the reader's error set, when the read fails.
    std::unique_ptr<SkeletonData> build();

protected:
    virtual void readAll() = 0;

    /// Ends the read.
    [[noreturn]] static void fail(std::string_view message, std::string_view name = {});
    static size_t checkIndex(int64_t index, size_t count, const char* what);

    /// Regions and meshes need the region of the atlas that the path names.
    Attachment& addAttachment(Attachment::Type type, const std::string& name, const std::string& path);
    void addWeight(Geometry& mesh, float bone, const Vec2& point, float share) const;
    /// After its UVs.
    static void addTriangleIndex(Geometry& mesh, int64_t index);

    /// The timeline for an attachment of the skin, which may be null.
    static Timeline deformTimeline(const Skin* skin, size_t slot, std::string_view attachmentName);
    Timeline::Move drawOrderMove(size_t slot, int64_t offset) const;
    static void addDrawOrderKey(Timeline& timeline, float time, std::vector<Timeline::Move> moves);
    static void addTimeline(AnimationData& animation, Timeline timeline);
    static void addEvent(AnimationData& animation, EventData event);

    const float _scale;
    std::unique_ptr<SkeletonData> _data = std::make_unique<SkeletonData>();

private:
    SkeletonReader& _reader;
};

}  // namespace engine::spine

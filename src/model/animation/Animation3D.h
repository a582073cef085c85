#pragma once

#include <span>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "model/files/Animation3DData.h"

namespace engine {

struct NodeDatas;
struct NodePose;

/// An animation of a model file. It moves the nodes of any model that have the names of its channels.
class Animation3D : public Ref {
public:
    /// A part of it, in the file's seconds.
    struct Range {
        float start = 0;
        float end = 0;
        float length() const { return end - start; }
    };

    /// From the cache, else from the file; null when it can't be had. The empty name means the file's first.
    static Animation3D* create(const std::string& file, const std::string& name = {});
    explicit Animation3D(Animation3DData data) : _data(std::move(data)) {}

    float getDuration() const { return _data.duration; }
    // Cut to what the animation has. A negative duration or end frame means to the end.
    Range getRange(float start, float duration) const;
    Range getFrameRange(int startFrame, int endFrame, float frameRate) const;

    /// For each channel the node that it moves, or -1. A root other than "" limits them to that node and those below.
    std::vector<int> findNodes(const NodeDatas& nodes, const std::string& root = {}) const;
    /// Mixes its pose at that time into the given one.
    void apply(float time, float weight, std::span<const int> nodes, std::span<NodePose> pose) const;

private:
    Animation3DData _data;
};

}  // namespace engine

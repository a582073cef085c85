#include "model/animation/Animation3D.h"

#include <algorithm>

#include "base/Configuration.h"
#include "model/animation/Animation3DCache.h"
#include "model/files/Bundle3D.h"

namespace engine {

using Channel = Animation3DData::Channel;

Animation3D* Animation3D::create(const std::string& file, const std::string& name) {
    Animation3DCache* cache = Animation3DCache::getInstance();
    const std::string key = file + "#" + name;
    if (Animation3D* cached = cache->getAnimation(key)) return cached;
    std::optional<Animation3DData> data = Bundle3D::loadAnimation(file, name);
    return data ? cache->addAnimation(key, std::move(*data)) : nullptr;
}

Animation3D::Range Animation3D::getRange(float start, float duration) const {
    start = start > 0 ? std::min(start, getDuration()) : 0;
    return {start, duration >= 0 ? std::min(start + duration, getDuration()) : getDuration()};
}

Animation3D::Range Animation3D::getFrameRange(int startFrame, int endFrame, float frameRate) const {
    if (!(frameRate > 0)) return getRange(0, -1);
    const float start = static_cast<float>(std::max(startFrame, 0)) / frameRate;
    return getRange(start, endFrame < 0 ? -1 : std::max(static_cast<float>(endFrame) / frameRate - start, 0.0f));
}

std::vector<int> Animation3D::findNodes(const NodeDatas& nodes, const std::string& root) const {
    int first = 0, end = static_cast<int>(nodes.nodes.size());
    if (!root.empty()) {
        first = nodes.find(root);
        end = first < 0 ? first : nodes.nodes[first].end;
    }
    std::vector<int> found;
    for (const Channel& channel : _data.channels) {
        const int node = nodes.find(channel.node);
        found.push_back(node >= first && node < end ? node : -1);
    }
    return found;
}

// --- Keys ---

static Quaternion asRotation(const Vec4& value) {
    return {value.x, value.y, value.z, value.w};
}

static const Vec4& valueOfKey(const Channel& channel, size_t key) {
    return channel.values[channel.interpolation == Channel::CUBICSPLINE ? key * 3 + 1 : key];
}

static Vec4 alongSpline(const Channel& channel, size_t key, float t) {
    const float span = channel.times[key + 1] - channel.times[key];
    const Vec4* from = &channel.values[key * 3];  // Then follow its value, its way out, the next's way in and value.
    const float t2 = t * t, t3 = t2 * t;
    return from[1] * (2 * t3 - 3 * t2 + 1) + from[2] * (span * (t3 - 2 * t2 + t)) + from[3] * (span * (t3 - t2)) +
           from[4] * (3 * t2 - 2 * t3);
}

static Vec4 sample(const Channel& channel, float time, bool nearestKey) {
    const size_t next = std::ranges::upper_bound(channel.times, time) - channel.times.begin();
    if (next == 0) return valueOfKey(channel, 0);
    const size_t key = next - 1;
    if (next == channel.times.size() || channel.interpolation == Channel::STEP) return valueOfKey(channel, key);

    const float t = (time - channel.times[key]) / (channel.times[next] - channel.times[key]);
    if (nearestKey) return valueOfKey(channel, t < 0.5f ? key : next);
    if (channel.interpolation == Channel::CUBICSPLINE) return alongSpline(channel, key, t);
    const Vec4 &from = channel.values[key], &to = channel.values[next];
    if (channel.target != Channel::ROTATION) return from + (to - from) * t;
    Quaternion between;
    Quaternion::slerp(asRotation(from), asRotation(to), t, &between);
    return {between.x, between.y, between.z, between.w};
}

void Animation3D::apply(float time, float weight, std::span<const int> nodes, std::span<NodePose> pose) const {
    const bool nearestKey = Configuration::getInstance()->getAnimateQuality() < 2;
    for (size_t i = 0; i < nodes.size(); ++i) {
        if (nodes[i] < 0) continue;
        const Channel& channel = _data.channels[i];
        const Vec4 value = sample(channel, time, nearestKey);
        NodePose& node = pose[nodes[i]];
        if (channel.target == Channel::ROTATION) {
            const Quaternion before = node.rotation;
            Quaternion::slerp(before, asRotation(value).getNormalized(), weight, &node.rotation);
        } else {
            Vec3& part = channel.target == Channel::SCALE ? node.scale : node.translation;
            part = part.lerp({value.x, value.y, value.z}, weight);
        }
    }
}

}  // namespace engine

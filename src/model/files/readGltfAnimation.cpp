#include <algorithm>
#include <optional>

#include "model/files/GltfDocument.h"

namespace engine {

using Channel = Animation3DData::Channel;

/// Nothing for what we don't animate, such as morphs.
static std::optional<Channel::Target> targetOf(const std::string& path) {
    if (path == "translation") return Channel::TRANSLATION;
    if (path == "rotation") return Channel::ROTATION;
    if (path == "scale") return Channel::SCALE;
    return std::nullopt;
}

static Channel::Interpolation interpolationOf(const std::string& name) {
    if (name == "STEP") return Channel::STEP;
    return name == "CUBICSPLINE" ? Channel::CUBICSPLINE : Channel::LINEAR;
}

static void readKeys(GltfDocument& document, const tinygltf::AnimationSampler& sampler, Channel& channel) {
    channel.interpolation = interpolationOf(sampler.interpolation);
    for (const Vec4& time : document.readVectors(sampler.input, 1, 1)) channel.times.push_back(time.x);
    requireOfModel(std::ranges::is_sorted(channel.times), "the times of its keys go backwards");

    const int components = channel.target == Channel::ROTATION ? 4 : 3;
    channel.values = document.readVectors(sampler.output, components, components);
    const size_t valuesPerKey = channel.interpolation == Channel::CUBICSPLINE ? 3 : 1;
    requireOfModel(channel.values.size() == channel.times.size() * valuesPerKey, "its keys and values don't match");
}

Animation3DData readGltfAnimation(std::string_view bytes, const std::string& path, const std::string& name) {
    GltfDocument document(bytes, path);
    const auto animation = std::ranges::find_if(
        document->animations, [&](const tinygltf::Animation& found) { return name.empty() || found.name == name; });
    requireOfModel(animation != document->animations.end(), "it has no such animation");

    Animation3DData data;
    for (const tinygltf::AnimationChannel& source : animation->channels) {
        const std::optional<Channel::Target> target = targetOf(source.target_path);
        if (!target || source.target_node < 0) continue;
        Channel& channel = data.channels.emplace_back();
        channel.node = document.getNodeName(source.target_node);
        channel.target = *target;
        readKeys(document, GltfDocument::at(animation->samplers, source.sampler), channel);
        data.duration = std::max(data.duration, channel.times.back());
    }
    return data;
}

}  // namespace engine

#pragma once

#include <algorithm>
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "skeleton/runtime/Attachment.h"
#include "skeleton/runtime/Timeline.h"

// What a skeleton file holds. Things name each other by their place in the lists, and the readers see to it that every
// such place exists.

namespace engine::spine {

/// A bone's own values, in the space of its parent.
struct BonePose {
    Vec2 position;
    float rotation = 0;
    Vec2 scale{1, 1};
    Vec2 shear;
};

struct BoneData {
    std::string name;
    std::optional<size_t> parent;  // It comes before its children.
    BonePose setup;
    float length = 0;
    bool inheritRotation = true;
    bool inheritScale = true;
};

struct SlotData {
    enum class Blend { NORMAL, ADDITIVE, MULTIPLY, SCREEN };

    std::string name;
    size_t bone = 0;
    Tint color = untinted;
    std::string attachmentName;  // Empty for none.
    Blend blend = Blend::NORMAL;
};

/// Turns one bone to a target, or two so that the tip of the second reaches it.
struct IkConstraint {
    std::string name;
    std::vector<size_t> bones;
    size_t target = 0;
    float mix = 1;
    float bendDirection = 1;  // 1 turns the child counter-clockwise against its parent, -1 clockwise.
};

/// Moves bones towards a target's place in the world, plus offsets.
struct TransformConstraint {
    enum Mix { ROTATE, TRANSLATE, SCALE, SHEAR };

    std::string name;
    std::vector<size_t> bones;
    size_t target = 0;
    float rotation = 0;
    Vec2 position;  // In the target's space.
    Vec2 scale;
    float shearY = 0;
    Timeline::Values mixes = {1, 1, 1, 1};
};

struct Skin {
    using Placeholders = std::map<std::string, const Attachment*, std::less<>>;

    std::string name;
    std::map<size_t, Placeholders> slots = {};

    const Attachment* find(size_t slot, std::string_view placeholder) const {
        const auto placeholders = slots.find(slot);
        if (placeholders == slots.end()) return nullptr;
        const auto found = placeholders->second.find(placeholder);
        return found == placeholders->second.end() ? nullptr : found->second;
    }
};

/// A kind of event with its usual values, or one that happens in an animation.
struct EventData {
    std::string name;
    int intValue = 0;
    float floatValue = 0;
    std::optional<std::string> stringValue;
    float time = 0;
};

struct AnimationData {
    std::string name;
    float duration = 0;
    std::vector<Timeline> timelines = {};
    std::vector<EventData> events = {};
};

struct SkeletonData {
    std::string hash;
    std::string version;
    Size size;  // Not scaled.
    std::vector<BoneData> bones;
    std::vector<SlotData> slots;
    std::vector<IkConstraint> ikConstraints;
    std::vector<TransformConstraint> transformConstraints;
    std::deque<Attachment> attachments;  // Skins and timelines point at them.
    std::vector<Skin> skins;
    std::vector<EventData> events;
    std::vector<AnimationData> animations;
};

inline constexpr const char* defaultSkinName = "default";

/// The place of the first item with this name.
template <typename T>
std::optional<size_t> indexOfName(const std::vector<T>& items, std::string_view name) {
    const auto found = std::ranges::find(items, name, &T::name);
    return found == items.end() ? std::nullopt : std::optional<size_t>(found - items.begin());
}

/// The first item with this name, or null.
template <typename T>
const T* findByName(const std::vector<T>& items, std::string_view name) {
    const std::optional<size_t> index = indexOfName(items, name);
    return index ? &items[*index] : nullptr;
}

}  // namespace engine::spine

#include "skeleton/runtime/Timeline.h"

#include <algorithm>

#include "math/curves.h"
#include "skeleton/runtime/Skeleton.h"

namespace engine::spine {

void Timeline::addBezier(const Vec2& first, const Vec2& second) {
    keys.back().curve = static_cast<int>(beziers.size());
    Bezier& points = beziers.emplace_back();
    for (size_t i = 0; i < points.size(); ++i) {
        const float t = static_cast<float>(i + 1) / static_cast<float>(points.size());
        points[i] = bezierTo(Vec2(), first, second, Vec2(1, 1), t);
    }
}

namespace {

/// A time between two keys. After the last key both are that one.
struct Between {
    size_t from;
    size_t to;
    float share;
};

float alongBezier(const Timeline::Bezier& points, float x) {
    Vec2 from;
    for (const Vec2& to : points) {
        if (to.x > x) return from.y + (to.y - from.y) * (x - from.x) / (to.x - from.x);
        from = to;
    }
    return 1;
}

Between locate(const Timeline& timeline, float time) {
    const auto& keys = timeline.keys;
    const auto next = std::upper_bound(keys.begin() + 1, keys.end(), time,
                                       [](float now, const Timeline::Key& key) { return now < key.time; });
    const size_t from = next - keys.begin() - 1;
    const Timeline::Key& key = keys[from];
    if (next == keys.end() || key.curve == Timeline::Key::stepped) return {from, from, 0};
    const float share = (time - key.time) / (next->time - key.time);
    const bool isLinear = key.curve == Timeline::Key::linear;
    return {from, from + 1, isLinear ? share : alongBezier(timeline.beziers[key.curve], share)};
}

void approach(float& value, float goal, float weight) {
    value = weight == 1 ? goal : value + (goal - value) * weight;
}
void approach(Vec2& value, const Vec2& goal, float weight) {
    approach(value.x, goal.x, weight);
    approach(value.y, goal.y, weight);
}
void approach(Timeline::Values& values, const Timeline::Values& goal, float weight) {
    for (size_t i = 0; i < values.size(); ++i) approach(values[i], goal[i], weight);
}
void approachAngle(float& angle, float goal, float weight) {
    angle = weight == 1 ? goal : angle + shorterWay(goal - angle) * weight;
}

Timeline::Values valuesAt(const Timeline& timeline, const Between& at) {
    Timeline::Values values = timeline.keys[at.from].values;
    const Timeline::Values& next = timeline.keys[at.to].values;
    if (timeline.kind == Timeline::Kind::ROTATE) {
        approachAngle(values[0], next[0], at.share);
    } else if (timeline.kind == Timeline::Kind::SHEAR) {
        approachAngle(values[0], next[0], at.share);
        approachAngle(values[1], next[1], at.share);
    } else {
        approach(values, next, at.share);
    }
    return values;
}

void applyToBone(Timeline::Kind kind, const Timeline::Values& values, float weight, Bone& bone) {
    const BonePose& setup = bone.data->setup;
    BonePose& pose = bone.pose;
    if (kind == Timeline::Kind::ROTATE) {
        approachAngle(pose.rotation, setup.rotation + values[0], weight);
    } else if (kind == Timeline::Kind::TRANSLATE) {
        approach(pose.position, setup.position + Vec2(values[0], values[1]), weight);
    } else if (kind == Timeline::Kind::SCALE) {
        approach(pose.scale, {setup.scale.x * values[0], setup.scale.y * values[1]}, weight);
    } else {
        approachAngle(pose.shear.x, setup.shear.x + values[0], weight);
        approachAngle(pose.shear.y, setup.shear.y + values[1], weight);
    }
}

float offsetAt(const Timeline::Deform& deform, size_t index) {
    return index >= deform.start && index - deform.start < deform.offsets.size() ? deform.offsets[index - deform.start]
                                                                                 : 0;
}

void applyDeform(const Timeline& timeline, const Between& at, float weight, Slot& slot) {
    const Attachment* shown = slot.attachment;
    if (!shown || (shown != timeline.mesh && shown->deformedWith != timeline.mesh)) return;
    slot.deform.resize(shown->geometry->points.size());
    const Timeline::Deform &from = timeline.deforms[at.from], &to = timeline.deforms[at.to];
    for (size_t i = 0; i < slot.deform.size(); ++i) {
        Vec2 offset(offsetAt(from, 2 * i), offsetAt(from, 2 * i + 1));
        approach(offset, {offsetAt(to, 2 * i), offsetAt(to, 2 * i + 1)}, at.share);
        approach(slot.deform[i], offset, weight);
    }
}

void applyDrawOrder(const std::vector<Timeline::Move>& moves, std::vector<size_t>& order) {
    constexpr size_t vacant = SIZE_MAX;
    std::ranges::fill(order, vacant);
    for (const Timeline::Move& move : moves) order[move.place] = move.slot;
    auto moved = moves.begin();
    size_t slot = 0;
    for (size_t& place : order) {
        if (place != vacant) continue;
        for (; moved != moves.end() && moved->slot == slot; ++moved) ++slot;
        place = slot++;
    }
}

}  // namespace

void Timeline::apply(Skeleton& skeleton, float time, float weight) const {
    if (time < keys.front().time) return;
    const Between at = locate(*this, time);
    switch (kind) {
        case Kind::ROTATE:
        case Kind::TRANSLATE:
        case Kind::SCALE:
        case Kind::SHEAR:
            return applyToBone(kind, valuesAt(*this, at), weight, skeleton.bones[target]);
        case Kind::COLOR:
            return approach(skeleton.slots[target].color, valuesAt(*this, at), weight);
        case Kind::IK:
            skeleton.ikConstraints[target].bendDirection = keys[at.from].values[1];
            return approach(skeleton.ikConstraints[target].mix, valuesAt(*this, at)[0], weight);
        case Kind::TRANSFORM:
            return approach(skeleton.transformConstraints[target].mixes, valuesAt(*this, at), weight);
        case Kind::ATTACHMENT:
            return skeleton.setAttachment(target, attachmentNames[at.from]);
        case Kind::DEFORM:
            return applyDeform(*this, at, weight, skeleton.slots[target]);
        case Kind::DRAW_ORDER:
            return applyDrawOrder(moves[at.from], skeleton.drawOrder);
    }
}

}  // namespace engine::spine

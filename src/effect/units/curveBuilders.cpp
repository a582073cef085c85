#include "effect/units/curveBuilders.h"

#include <set>

namespace engine {

RangeKeys InitRangeCurve(int start, int end, const ValueRange<float>& range) {
    start = std::max(start, 0);
    return {{start, range}, {std::max(start, end), range}};
}

/// The key at the time, or the nearer end of the curve. One that is added has the value of the key behind it.
static RangeKey& FindNode(RangeKeys& curve, int time) {
    if (time <= curve.front().time) return curve.front();
    if (time >= curve.back().time) return curve.back();
    const auto next = std::ranges::find_if(curve, [time](const RangeKey& key) { return key.time >= time; });
    return next->time == time ? *next : *curve.insert(next, {time, next->value});
}

void ApplyRateSegment(RangeKeys& curve, const RateSegment& segment) {
    if (segment.end < curve.front().time || segment.start > curve.back().time) return;
    const int start = FindNode(curve, segment.start).time;
    RangeKey& end = FindNode(curve, segment.end);
    const float rise = static_cast<float>(end.time - start) * segment.value;
    end.value.low += rise;
    end.value.high += rise;
    curve.back().value = end.value;
}

RangeKeys BuildRateCurve(std::vector<RangeKeys> curves, const std::vector<RateSegment>& changes) {
    if (curves.empty()) curves.push_back(InitRangeCurve(0, 0, {}));
    if (const int start = curves.front().front().time) curves.insert(curves.begin(), InitRangeCurve(0, start, {}));
    int& end = curves.back().back().time;
    if (!changes.empty()) end = std::max(end, changes.back().end);

    RangeKeys keys;
    for (RangeKeys& curve : curves) {
        for (const RateSegment& change : changes) ApplyRateSegment(curve, change);
        keys.insert(keys.end(), curve.begin(), curve.end());
    }
    return keys;
}

ColorKeys MergeColorCurves(const ColorKeys& colors, const ColorKeys& alphas) {
    std::set<int> times;
    for (const ColorKeys* keys : {&colors, &alphas}) {
        for (const auto& key : *keys) times.insert(key.time);
    }
    const ColorKeys ones{{0, {Vec4::ONE, Vec4::ONE}}};
    const RangeCurve<Vec4> colorCurve(colors.empty() ? ones : colors), alphaCurve(alphas.empty() ? ones : alphas);

    ColorKeys merged;
    for (const int time : times) {
        ValueRange<Vec4> color = colorCurve.Sample(time);
        const ValueRange<Vec4> alpha = alphaCurve.Sample(time);
        color.low.w = alpha.low.w;
        color.high.w = alpha.high.w;
        merged.push_back({time, color});
    }
    return merged;
}

}  // namespace engine

#pragma once

#include <vector>

#include "effect/units/CDistribution.h"
#include "math/Vec4.h"

namespace engine {

using RangeKey = CurveKey<ValueRange<float>>;
using RangeKeys = std::vector<RangeKey>;
/// Red, green, blue and alpha, from 0 to 255.
using ColorKeys = RangeCurve<Vec4>::Keys;

/// A value that holds for a stretch of a unit's life, in ms.
template <typename Value>
struct CurveSegment {
    int start = 0;
    int end = 0;
    Value value{};
};
/// Its value is a change for each ms.
using RateSegment = CurveSegment<float>;

/// The keys of segments, of which there is at least one. The value is zero before the first, and after the last if that
/// ends before `life`.
template <typename Value>
std::vector<CurveKey<Value>> keysOfSegments(std::vector<CurveSegment<Value>> segments, int life) {
    if (segments.front().start > 0) segments.insert(segments.begin(), {0, segments.front().start});
    if (segments.back().end < life) segments.push_back({segments.back().end, life});
    std::vector<CurveKey<Value>> keys;
    for (const auto& [start, end, value] : segments) {
        keys.push_back({start, value});
        keys.push_back({end, value});
    }
    return keys;
}

/// Two keys of the same range.
RangeKeys InitRangeCurve(int start, int end, const ValueRange<float>& range);
/// Lets the curve rise over the segment; its last key takes the value reached.
void ApplyRateSegment(RangeKeys& curve, const RateSegment& segment);
/// Speeds one after the other, from time 0 on, with the changes added.
RangeKeys BuildRateCurve(std::vector<RangeKeys> curves, const std::vector<RateSegment>& changes);
/// A key at each time of either list, with the colour of the first list and the alpha of the second.
ColorKeys MergeColorCurves(const ColorKeys& colors, const ColorKeys& alphas);

}  // namespace engine

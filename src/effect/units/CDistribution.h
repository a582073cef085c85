#pragma once

#include <algorithm>
#include <vector>

#include "math/keysAround.h"

namespace engine {

/// Gives exactly `from` when both are the same.
template <typename Value>
Value interpolate(const Value& from, const Value& to, float share) {
    return from + (to - from) * share;
}

/// Two values between which each unit has a place of its own.
template <typename Value>
struct ValueRange {
    Value low{};
    Value high{};

    /// The factor runs from 0 to 1.
    Value at(float factor) const { return interpolate(low, high, factor); }
    bool operator==(const ValueRange&) const = default;
};

template <typename Value>
ValueRange<Value> interpolate(const ValueRange<Value>& from, const ValueRange<Value>& to, float share) {
    return {interpolate(from.low, to.low, share), interpolate(from.high, to.high, share)};
}

template <typename Value>
struct CurveKey {
    int time = 0;  // ms
    Value value{};

    bool operator==(const CurveKey&) const = default;
};

/// A value that changes with a unit's age, in straight lines from key to key. The first key holds before its time, the
/// last one after it; two keys at one time make a step.
template <typename Value>
class CDistribution {
public:
    using Keys = std::vector<CurveKey<Value>>;

    /// There is at least one key. A baked curve is sampled every 50 ms in advance, so that it needs no search.
    explicit CDistribution(Keys keys, bool bake = false) : _keys(std::move(keys)) {
        if (std::ranges::all_of(_keys, [&](const auto& key) { return key.value == _keys.front().value; })) {
            _keys.resize(1);
        } else if (bake) {
            for (int time = 0; time <= _keys.back().time; time += bakedStep) _baked.push_back(search(time));
        }
    }

    bool isConstant() const { return _keys.size() == 1; }

    Value Sample(int age) const {
        if (isConstant()) return _keys.front().value;
        age = std::max(age, 0);
        if (_baked.empty()) return search(age);
        const size_t index = age / bakedStep;
        if (index + 1 >= _baked.size()) return _baked.back();
        return interpolate(_baked[index], _baked[index + 1], static_cast<float>(age % bakedStep) / bakedStep);
    }

private:
    static constexpr int bakedStep = 50;

    Value search(int age) const {
        const auto [from, to, share] = keysAround(_keys, age, &CurveKey<Value>::time);
        return interpolate(from.value, to.value, std::max(share, 0.0f));
    }

    Keys _keys;
    std::vector<Value> _baked;
};

template <typename Value>
using RangeCurve = CDistribution<ValueRange<Value>>;

}  // namespace engine

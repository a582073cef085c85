#pragma once

#include <algorithm>
#include <functional>

namespace engine {

/// Between which two keys of a curve a time lies, and how much of the way from one to the other is behind it.
template <typename Key>
struct KeysAround {
    const Key& from;
    const Key& to;
    float share;
};

/// The keys stand in the order of their times; there is at least one. The share is below 0 before the first key; from
/// the last one on, both are that one. Two keys at one time make a step.
template <typename Keys, typename Time, typename TimeOf>
auto keysAround(const Keys& keys, Time time, TimeOf timeOf) {
    using Key = typename Keys::value_type;
    const auto isLater = [&](const Key& key) { return std::invoke(timeOf, key) > time; };
    const auto next = std::find_if(keys.begin() + 1, keys.end(), isLater);
    const Key& from = next[-1];
    if (next == keys.end()) return KeysAround<Key>{from, from, 0};
    const double start = std::invoke(timeOf, from);  // Two times may lie further apart than an int can say.
    const double length = std::invoke(timeOf, *next) - start;
    return KeysAround<Key>{from, *next, length > 0 ? static_cast<float>((time - start) / length) : 0};
}

}  // namespace engine

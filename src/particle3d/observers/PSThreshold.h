#pragma once

#include <cmath>

#include "particle3d/script/readValue.h"

namespace engine {

enum PSComparison { LESS_THAN, EQUALS, GREATER_THAN };
inline PSWords wordsOf(PSComparison) {
    return {"less_than", "equals", "greater_than"};
}

/// What a script writes as "greater_than 2".
template <typename Number>
struct PSThreshold {
    PSComparison compare = LESS_THAN;
    Number value = 0;

    /// `tolerance` is the share of the larger number by which equal ones may differ.
    bool isMetBy(double number, double scale = 1, double tolerance = 0) const {
        const double limit = value * scale;
        if (compare != EQUALS) return compare == LESS_THAN ? number < limit : number > limit;
        return std::abs(number - limit) <= tolerance * std::max(std::abs(number), std::abs(limit));
    }

    /// A word that is no comparison keeps the present one.
    friend bool readValue(const PSAbstractNode& node, PSThreshold& result) {
        const bool isPair = node.type == PSAbstractNode::PROPERTY && node.values.size() == 2;
        const bool isRead = isPair && readWord(node.values[1], result.value);
        const bool isCompared = isRead && readWord(node.values[0], result.compare);
        if (!isCompared) node.refuse("less_than, equals or greater_than, and a number");
        return isRead;
    }
};

}  // namespace engine

#pragma once

#include <algorithm>
#include <cstdint>
#include <span>

#include "effect/files/CGetInfo.h"

namespace engine {

/// A row in the table of a block's keywords: what reads the values after the word.
template <typename Target>
struct KeywordRow {
    uint32_t keyword;
    void (*read)(Target& target, CGetInfo& input);
};

/// For a keyword whose numbers mean nothing here.
template <int Count, typename Target>
void ignoreNumbers(Target&, CGetInfo& input) {
    input.skipNumbers(Count);
}

/// Null for an unknown keyword.
template <typename Target, size_t Size>
const KeywordRow<Target>* findKeyword(const KeywordRow<Target> (&table)[Size], uint32_t keyword) {
    const auto* row = std::ranges::find(table, keyword, &KeywordRow<Target>::keyword);
    return row == std::end(table) ? nullptr : row;
}

/// Reads a keyword and its values. False for an unknown one, which fails the input: nobody knows where it ends.
template <typename Target, size_t Size>
bool readRecord(const KeywordRow<Target> (&table)[Size], Target& target, CGetInfo& input) {
    const KeywordRow<Target>* row = findKeyword(table, input.keyword());
    if (row) {
        row->read(target, input);
    } else {
        input.fail();
    }
    return row;
}

}  // namespace engine

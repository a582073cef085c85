#pragma once

#include <algorithm>
#include <vector>

#include "effect/files/CGetInfo.h"
#include "effect/files/Keyword.h"

namespace engine {

/// A row in the table of a block's keywords: what reads the values after the word.
template <typename Target>
struct KeywordRow {
    Keyword keyword;
    void (*read)(Target& target, CGetInfo& input);
};

/// For a keyword whose numbers mean nothing here.
template <int Count, typename Target>
void ignoreNumbers(Target&, CGetInfo& input) {
    input.skipNumbers(Count);
}

/// Reads a keyword. An unknown one gives null and a complaint.
template <typename Target, size_t Size>
const KeywordRow<Target>* readKeyword(const KeywordRow<Target> (&table)[Size], CGetInfo& input) {
    const auto* row = std::ranges::find(table, input.keyword(), [](const auto& each) { return each.keyword.hash; });
    if (row != std::end(table)) return row;
    std::vector<std::string_view> known;
    for (const auto& [keyword, read] : table) known.push_back(keyword.word);
    input.complainOfKeyword(known);
    return nullptr;
}

/// Reads a keyword and its values. False for an unknown one, which fails the input: nobody knows where it ends.
template <typename Target, size_t Size>
bool readRecord(const KeywordRow<Target> (&table)[Size], Target& target, CGetInfo& input) {
    const KeywordRow<Target>* row = readKeyword(table, input);
    if (row) {
        row->read(target, input);
    } else {
        input.fail("a keyword");
    }
    return row;
}

}  // namespace engine

#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "skeleton/runtime/SkeletonData.h"

namespace engine::spine {

/// What a skeleton is read with, and why that has failed.
struct SkeletonReader {
    const Atlas& atlas;  // It must outlive what is read.
    float scale = 1;     // Of all lengths.
    std::string error = {};
};

/// Reads the content of a skeleton file. Null, with the reader's error set, for one that can't be used.
using ReadSkeletonData = std::unique_ptr<SkeletonData> (*)(SkeletonReader& reader, std::string_view content);

/// The readers of one version of the data.
struct SkeletonDataReaders {
    ReadSkeletonData json = nullptr;
    ReadSkeletonData binary = nullptr;
};

std::unique_ptr<SkeletonData> spSkeletonJson_readSkeletonData3_2_01(SkeletonReader& reader, std::string_view content);
std::unique_ptr<SkeletonData> spSkeletonJson_readSkeletonData3_4_02(SkeletonReader& reader, std::string_view content);
/// Both versions have the same layout.
std::unique_ptr<SkeletonData> spSkeletonBinary_readSkeletonData3_2_01(SkeletonReader& reader, std::string_view content);

// The version that a file of any version names; empty when it names none.
std::string spSkeletonJson_readVersion3_2_01(std::string_view content);
std::string spSkeletonBinary_readVersion3_2_01(std::string_view content);

}  // namespace engine::spine

#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// Script archives ("data.fls"): the entries of a zip archive in a layout of their own.

struct FlsEntry {
    std::string name;  // With "/".
    uint16_t method = 0;
    uint16_t time = 0;
    uint16_t date = 0;
    uint32_t checksum = 0;
    uint32_t compressedSize = 0;
    uint32_t size = 0;
    uint32_t offset = 0;  // Of the entry's header in the archive.
};

enum class FlsError { NONE, CANT_OPEN, NOT_AN_ARCHIVE, BAD_ENTRY };

/// The archive's entries, in their order.
FlsError readFlsDirectory(const std::string& path, std::vector<FlsEntry>& entries);
/// An entry's content, unpacked and checked.
FlsError readFlsEntry(const std::string& path, const FlsEntry& entry, std::string& content);

// These two tell on standard output what they do.

/// Makes a script archive of a zip archive, by default beside it. False, and no archive, when the zip is damaged or
/// holds names that lead out of the folder it is unpacked into.
bool ZipToFlsFile(const std::string& zipPath, std::string flsPath = {});
/// Writes the base's entries, with those of the update in their place or added. Returns how many the update has changed
/// or added; 0 writes no file. -1: the base is missing or damaged, -2: the update is, -4: the output can't be written.
int MergeFlsFiles(const std::string& basePath, const std::string& updatePath, const std::string& outputPath);

}  // namespace engine

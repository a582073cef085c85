#pragma once

#include <memory>
#include <string>

#include "base/Data.h"

namespace engine {

class PakArchive;
struct PakIndexEntry;

/// An element found in an open archive. It stays readable when the set is closed or loaded anew.
struct PakElementHandle {
    std::shared_ptr<const PakArchive> archive;
    const PakIndexEntry* entry = nullptr;
};

/// The archives that a game's resources are looked for in, first to last. Any thread may ask.
namespace PakSet {

bool findElement(const std::string& path, PakElementHandle& handle);
bool findElementById(uint32_t id, PakElementHandle& handle);
/// The decoded element; its buffer is null on failure.
Data loadElement(const PakElementHandle& handle);

}  // namespace PakSet

/// Replaces the open archives by those that a text file names, one a line; missing and damaged ones are passed over.
/// Gives 1 when the list could be read, else 0. The second text has no meaning.
int loadPakList(const std::string& listPath, const std::string& folderName);
void closeAllPaks();

}  // namespace engine

#pragma once

#include <string>

namespace engine {

// Work on whole "PACK" archives and on folders of enciphered files, packed as CCf_SetDecompressMode says. Each tool
// says in the log how it went, and leaves an archive as it was when it fails.

/// Adds the elements of one archive to another.
bool PackCombin(const std::string& target, const std::string& source);
/// A new archive of the files below a folder: those that aren't empty and have an ending other than "scc".
bool packFolder(const std::string& target, const std::string& folder);
/// The same files enciphered, each under its hashed name below the target folder.
bool encipherFolder(const std::string& target, const std::string& folder);
/// Writes all elements below a folder, by the names in the text file beside the archive.
bool unpackAll(const std::string& archive, const std::string& folder);
/// Writes one element to a file; this needs no text file.
bool unpackElement(const std::string& archive, const std::string& name, const std::string& file);
/// A new archive of what is new or changed. Either set is an archive, or an ini file whose section "Package" names
/// archives under the keys "0", "1" ..., and their folder, seen from the ini file, under "Path". Of the same element in
/// several archives the first counts.
bool packPatch(const std::string& target, const std::string& oldSet, const std::string& newSet);

}  // namespace engine

#pragma once

#include <string>

#include "files/ICCFile.h"

namespace engine {

class CCIniFile;

// Opens resources by name, wherever they are stored. An absolute path is a plain file. A relative name is what no
// search path holds as a plain file: an enciphered file under its hashed name when those are switched on, else an
// element of an open archive.

/// Null when there is no such file. Close it with CCf_Close.
ICCFile* CCf_Open(const std::string& path, const char* mode);
ICCFile* CCf_OpenFile(const std::string& path, const char* mode, bool plainOnly);
ICCFile* CCf_CreateFile(const std::string& path);
CCIniFile* CCf_OpenIniFile(const std::string& path);
void CCf_Close(ICCFile* file);

// A null file gives 0. Reading and writing give the number of bytes, not of items.
int64_t CCf_Read(void* destination, int64_t itemSize, int64_t count, ICCFile* file);
int64_t CCf_Write(const void* source, int64_t itemSize, int64_t count, ICCFile* file);
int64_t CCf_Seek(ICCFile* file, int64_t offset, int whence);
int64_t CCf_Tell(const ICCFile* file);
int64_t CCf_GetSize(const ICCFile* file);
bool CCf_IsEnd(const ICCFile* file);

/// A relative name is taken from the working folder, then from the open archives.
bool CCf_IsFileExist(const std::string& path, bool plainOnly);
bool CCf_IsFileInPak(const std::string& path);
bool CCf_IsRelativePath(const std::string& path);
std::string CCf_GetFullPath(const std::string& path);
/// The folder that a packing tool works in, kept without a separator at its end. Opening files doesn't look at it.
void CCf_SetRootPath(const std::string& path);
const std::string& CCf_GetRootPath();

void CCf_EnableEncryptFiles(bool enabled);
bool CCf_IsEncryptFilesEnabled();
/// Whether enciphered files and archives are asked before plain files.
void CCf_SetPackedFirst(bool packedFirst);

}  // namespace engine

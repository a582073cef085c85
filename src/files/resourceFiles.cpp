#include "files/resourceFiles.h"

#include <unistd.h>

#include <atomic>
#include <memory>

#include "base/log.h"
#include "files/CCAloneFile.h"
#include "files/CCEncryptFile.h"
#include "files/CCIniFile.h"
#include "files/CCPackFile.h"
#include "files/FileUtils.h"
#include "files/fileHash.h"

namespace engine {

static std::atomic<bool> encryptFilesEnabled = false;
static std::atomic<bool> packedFirstEnabled = false;

static ICCFile* openPlain(const std::string& path, const char* mode) {
    if (CCf_IsRelativePath(path)) return nullptr;
    auto file = std::make_unique<CCAloneFile>();
    return file->Open(path, mode) ? file.release() : nullptr;
}

static ICCFile* openEnciphered(const std::string& name) {
    const std::string hashedName = hashedFileName(name);
    auto file = std::make_unique<CCEncryptFile>();
    for (const std::string& searchPath : FileUtils::getInstance()->getSearchPaths()) {
        if (file->Open(searchPath + hashedName) == 1) return file.release();
    }
    return nullptr;
}

static ICCFile* openPacked(const std::string& path) {
    if (encryptFilesEnabled) return CCf_IsRelativePath(path) ? openEnciphered(path) : nullptr;
    auto file = std::make_unique<CCPackFile>();
    return file->Open(path) ? file.release() : nullptr;
}

ICCFile* CCf_OpenFile(const std::string& path, const char* mode, bool plainOnly) {
    if (path.empty()) return nullptr;
    if (plainOnly) return openPlain(path, mode);
    if (packedFirstEnabled) {
        ICCFile* packed = openPacked(path);
        return packed ? packed : openPlain(path, mode);
    }
    ICCFile* plain = openPlain(path, mode);
    return plain ? plain : openPacked(path);
}

ICCFile* CCf_Open(const std::string& path, const char* mode) {
    return CCf_OpenFile(path, mode, false);
}

ICCFile* CCf_CreateFile(const std::string& path) {
    auto file = std::make_unique<CCAloneFile>();
    if (file->Create(path)) return file.release();
    log("failed to create file[%s]!", path.c_str());
    return nullptr;
}

CCIniFile* CCf_OpenIniFile(const std::string& path) {
    auto file = std::make_unique<CCIniFile>();
    return file->OpenFile(path) ? file.release() : nullptr;
}

void CCf_Close(ICCFile* file) {
    if (file) file->Release();
}

int64_t CCf_Read(void* destination, int64_t itemSize, int64_t count, ICCFile* file) {
    return file ? file->Read(destination, itemSize * count) : 0;
}

int64_t CCf_Write(const void* source, int64_t itemSize, int64_t count, ICCFile* file) {
    return file ? file->Write(source, itemSize * count) : 0;
}

int64_t CCf_Seek(ICCFile* file, int64_t offset, int whence) {
    return file ? file->Seek(offset, whence) : 0;
}

int64_t CCf_Tell(const ICCFile* file) {
    return file ? file->Tell() : 0;
}

int64_t CCf_GetSize(const ICCFile* file) {
    return file ? file->Size() : 0;
}

bool CCf_IsEnd(const ICCFile* file) {
    return file && file->Tell() == file->Size();
}

bool CCf_IsFileExist(const std::string& path, bool plainOnly) {
    if (path.size() >= MAX_PATH) {
        logError("CCf_IsFileExist FileName:%s exceed MAX_PATH", path.c_str());
        return false;
    }
    if (!path.empty() && access(path.c_str(), R_OK) == 0) return true;
    return !plainOnly && CCf_IsFileInPak(path);
}

bool CCf_IsFileInPak(const std::string& path) {
    PakElementHandle element;
    return PakSet::findElement(path, element);
}

bool CCf_IsRelativePath(const std::string& path) {
    return path.empty() || path[0] != '/';
}

std::string CCf_GetFullPath(const std::string& path) {
    return FileUtils::getInstance()->fullPathForFilename(path);
}

static std::string rootPath;

void CCf_SetRootPath(const std::string& path) {
    if (path.size() >= MAX_PATH) logError("CCf_SetRootPath path:%s exceed MAX_PATH", path.c_str());
    rootPath = path.substr(0, MAX_PATH - 1);
    if (rootPath.ends_with('/') || rootPath.ends_with('\\')) rootPath.pop_back();
}

const std::string& CCf_GetRootPath() {
    return rootPath;
}

void CCf_EnableEncryptFiles(bool enabled) {
    encryptFilesEnabled = enabled;
}

bool CCf_IsEncryptFilesEnabled() {
    return encryptFilesEnabled;
}

void CCf_SetPackedFirst(bool packedFirst) {
    packedFirstEnabled = packedFirst;
}

}  // namespace engine

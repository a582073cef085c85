#pragma once

#include <memory>

#include "armature/data/ArmatureDataManager.h"

namespace engine::armature {

/// Loads armature files into the ArmatureDataManager, each once, with the reader that its extension names. Main thread
/// only: a worker gets the bytes and gives back records, and touches nothing else.
class DataReaderHelper : public Ref {
public:
    static DataReaderHelper* getInstance();
    /// Forgets every file. Loads that are on their way add nothing and call nobody.
    static void purge();

    /// Multiplies positions as they are read, as far as their format lets it.
    static void setPositionScale(float scale);
    static float getPositionScale();

    /// Overtakes a load in the background. A file that can't be read is logged, and may be tried again.
    void loadFile(const std::string& filePath);
    /// Calls back also when the file can't be read, and at once when it is loaded; who asks for a file that is on its
    /// way waits with the others. A sheet is loaded with it when both its paths are given.
    void loadFileAsync(const std::string& imagePath, const std::string& plistPath, const std::string& filePath,
                       LoadCallback callback);
    /// Should the file be on its way, it adds nothing, but still calls back.
    void forgetFile(const std::string& filePath) { _files.erase(filePath); }

private:
    struct LoadJob;

    std::shared_ptr<LoadJob> beginLoad(const std::string& filePath);
    void handOver(const LoadJob& job);
    void finishAsyncLoad(LoadJob& job);
    float progress() const;

    /// With the number of the load that brought or is bringing each.
    std::unordered_map<std::string, uint64_t> _files;
    /// Who waits for which load. The callbacks stay here, since workers must not touch them.
    std::unordered_map<uint64_t, std::vector<LoadCallback>> _pendingAsyncLoads;
    /// Since none was pending.
    size_t _totalAsyncLoads = 0;
};

}  // namespace engine::armature

#pragma once

#include <functional>

#include "armature/data/AnimationData.h"
#include "armature/data/ArmatureData.h"
#include "armature/data/NamedData.h"
#include "armature/data/TextureData.h"

namespace engine::armature {

/// What one file has added.
struct ArmatureFileRecord {
    std::vector<std::string> plistPaths;
    std::vector<std::string> armatureNames;
    std::vector<std::string> animationNames;
    std::vector<std::string> textureNames;
};

/// Hears on the main thread that a file has been loaded, and which share of the loads in the background is done.
using LoadCallback = std::function<void(float progress)>;

/// The armatures, animations and texture descriptions of all loaded files, by name. Who uses data retains it, since a
/// file may be unloaded at any time. Main thread only.
class ArmatureDataManager : public Ref {
public:
    static ArmatureDataManager* getInstance();
    /// Unloads everything. Loads that are on their way add nothing and call nobody.
    static void destroyInstance();
    /// Forgets all data, but not the files' records.
    bool init();

    /// Loads the file and the sprite sheets that it names.
    void addArmatureFileInfo(const std::string& filePath);
    /// Loads the file and this sheet in place of those.
    void addArmatureFileInfo(const std::string& imagePath, const std::string& plistPath, const std::string& filePath);
    /// The script hears (argument, progress).
    void addArmatureFileInfoAsync(const std::string& filePath, PyObject* callback, int argument);
    void addArmatureFileInfoAsync(const std::string& filePath, LoadCallback callback);
    void addArmatureFileInfoAsync(const std::string& imagePath, const std::string& plistPath,
                                  const std::string& filePath, LoadCallback callback);
    /// Names and sheets that another loaded file has brought too stay.
    void removeArmatureFileInfo(const std::string& filePath);
    bool isAutoLoadSpriteSheets() const { return _autoLoadSpriteSheets; }

    void addArmatureData(const std::string& name, ArmatureData* data, const std::string& filePath = "");
    void addAnimationData(const std::string& name, AnimationData* data, const std::string& filePath = "");
    void addTextureData(const std::string& name, TextureData* data, const std::string& filePath = "");
    void addSpriteFrameFromFile(const std::string& plistPath, const std::string& imagePath,
                                const std::string& filePath = "");

    // Null for an unknown name.
    ArmatureData* getArmatureData(const std::string& name) const { return _armatures.get(name); }
    AnimationData* getAnimationData(const std::string& name) const { return _animations.get(name); }
    TextureData* getTextureData(const std::string& name) const { return _textures.get(name); }

    bool removeArmatureData(const std::string& name) { return _armatures.remove(name); }
    bool removeAnimationData(const std::string& name) { return _animations.remove(name); }
    bool removeTextureData(const std::string& name) { return _textures.remove(name); }

    /// Made empty when there is none.
    ArmatureFileRecord* getFileRecord(const std::string& filePath) { return &_files[filePath]; }
    void addFileRecord(const std::string& filePath) { _files.try_emplace(filePath); }

private:
    void beginFile(const std::string& filePath, bool autoLoadSpriteSheets);
    bool isSheetInUse(const std::string& plistPath) const;

    NamedData<ArmatureData> _armatures;
    NamedData<AnimationData> _animations;
    NamedData<TextureData> _textures;
    std::unordered_map<std::string, ArmatureFileRecord> _files;
    bool _autoLoadSpriteSheets = false;
};

}  // namespace engine::armature

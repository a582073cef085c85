#pragma once

#include <string>

#include "base/Ref.h"

namespace engine::spine {

class SpineAnimation;
class SpineAnimationExtend;

/// Makes the nodes of skeletons, with the reader that a file's kind and version ask for. Nodes don't depend on it.
class SpineAnimationManager : public Ref {
public:
    static SpineAnimationManager* getInstance();
    /// Whoever else holds the manager keeps it.
    static void destroyInstance();

    /// What a ".json" or ".skel" file says; empty for any other file.
    std::string getSpineVersion(const std::string& skeletonFile) const;
    // Null, with the reason in the log, when the files can't be used.
    SpineAnimation* createWithFile(const std::string& skeletonFile, const std::string& atlasFile, float scale) const;
    SpineAnimationExtend* createFromSpriteFrame(const std::string& skeletonFile, const std::string& atlasFile,
                                                float scale) const;

private:
    template <typename T>
    T* create(const std::string& skeletonFile, const std::string& atlasFile, float scale) const;
};

}  // namespace engine::spine

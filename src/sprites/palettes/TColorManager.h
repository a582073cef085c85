#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "sprites/palettes/TColor.h"

namespace engine {

struct PaletteFile;

/// The TColors of all loaded palette files, by name, for sprites and models. Files are read in the background when
/// scripts asked the manager for that ("EnableAsync"). Main thread only.
class TColorManager : public Ref {
public:
    enum State : int { UNKNOWN = 0, LOADING = 1, LOADED = 2 };

    static TColorManager* getInstance();
    static void destroyInstance();

    // --- Files ---
    /// One that is loaded already is left alone. True at once when it is read in the background.
    bool loadPalProject(const std::string& file);
    /// Its TColors go, also those that another file names too.
    bool unloadPalProject(const std::string& file);
    bool unloadAllPalProjects();
    /// Files that are on their way are dropped too.
    void removeAll();

    // --- TColors ---
    TColor* getTColor(const std::string& name) const;
    /// While any file is on its way, an unknown name may still come.
    State getPalProjectState(const std::string& name) const;
    /// Gives a TColor colours under a key, in place of those it had there. False for an unknown name.
    bool addPalProject(const std::string& name, const std::string& key, const TColorEntries& entries);
    int getTColorCount() const { return static_cast<int>(_tcolors.size()); }
    /// Empty for a number that none has.
    const char* getTColorName(int number) const;
    /// How many of its keys were used or added.
    int getColorCount(const std::string& name) const;

    /// For palettes that are set from now on. 0 when it can't be made, 2 when it took another's place, else 1.
    int setShaderProgram(const char* vertexSource, const char* fragmentSource);

private:
    TColorManager();
    void loadInBackground(const std::string& file, const std::string& fullPath);
    void addFile(const std::string& name, PaletteFile file);

    std::map<std::string, RefPtr<TColor>> _tcolors;
    std::map<std::string, std::vector<std::string>> _files;  // With the names of their TColors.
    int _pendingLoads = 0;
    unsigned _generation = 0;  // Loads that began in an earlier one are dropped.
};

}  // namespace engine

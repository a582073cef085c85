#include "sprites/palettes/TColorManager.h"

#include <utility>

#include "base/AsyncTaskPool.h"
#include "base/log.h"
#include "base/once.h"
#include "files/FileUtils.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/ProgramKey.h"
#include "scene/Director.h"
#include "sprites/palettes/PaletteFile.h"

namespace engine {

static TColorManager* colorManager = nullptr;

TColorManager::TColorManager() {
    log("delete vec from frag and tcolorcommand!");
}

TColorManager* TColorManager::getInstance() {
    once([] {
        Director::addResetStep(ResetStep::CACHES, [] {
            if (colorManager) colorManager->removeAll();
            destroyInstance();
        });
    });
    if (!colorManager) colorManager = new TColorManager;
    return colorManager;
}

void TColorManager::destroyInstance() {
    if (colorManager) std::exchange(colorManager, nullptr)->release();
}

// --- Files ---

bool TColorManager::loadPalProject(const std::string& file) {
    if (_files.contains(file)) return true;
    const std::string fullPath = FileUtils::getInstance()->fullPathForFilename(file);
    if (isAsyncEnabled()) {
        loadInBackground(file, fullPath);
        return true;
    }
    std::optional<PaletteFile> read = PaletteFile::read(fullPath);
    if (!read) {
        logError("parseTColorConfig failed!:%s", file.c_str());
        return false;
    }
    addFile(file, std::move(*read));
    return true;
}

void TColorManager::loadInBackground(const std::string& file, const std::string& fullPath) {
    ++_pendingLoads;
    const auto read = std::make_shared<std::optional<PaletteFile>>();
    const auto takeOver = [this, kept = RefPtr<TColorManager>(this), generation = _generation, file, read] {
        if (generation != _generation) return;
        --_pendingLoads;
        if (!*read) return logError("Async parseTColorConfig failed!:%s", file.c_str());
        addFile(file, std::move(**read));
    };
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO, [read, fullPath] { *read = PaletteFile::read(fullPath); }, takeOver);
}

void TColorManager::addFile(const std::string& name, PaletteFile file) {
    const auto colors = std::make_shared<const TColorVector>(std::move(file.colors));
    std::vector<std::string>& names = _files[name];
    for (const PaletteFile::Mask& mask : file.masks) {
        RefPtr<TColor>& tcolor = _tcolors[mask.name];
        if (!tcolor) tcolor = RefPtr<TColor>::adopt(new TColor);
        tcolor->define(colors, mask.texture, mask.subRectangle);
        names.push_back(mask.name);
    }
}

bool TColorManager::unloadPalProject(const std::string& file) {
    const auto loaded = _files.extract(file);
    if (!loaded) return false;
    for (const std::string& name : loaded.mapped()) _tcolors.erase(name);
    return true;
}

bool TColorManager::unloadAllPalProjects() {
    _files.clear();
    _tcolors.clear();
    return true;
}

void TColorManager::removeAll() {
    unloadAllPalProjects();
    _pendingLoads = 0;
    ++_generation;
}

// --- TColors ---

TColor* TColorManager::getTColor(const std::string& name) const {
    const auto found = _tcolors.find(name);
    return found == _tcolors.end() ? nullptr : found->second.get();
}

TColorManager::State TColorManager::getPalProjectState(const std::string& name) const {
    return _tcolors.contains(name) ? LOADED : _pendingLoads > 0 ? LOADING : UNKNOWN;
}

bool TColorManager::addPalProject(const std::string& name, const std::string& key, const TColorEntries& entries) {
    TColor* tcolor = getTColor(name);
    if (tcolor) tcolor->setColorVector(key, entries);
    return tcolor;
}

const char* TColorManager::getTColorName(int number) const {
    return number < 0 || number >= getTColorCount() ? "" : std::next(_tcolors.begin(), number)->first.c_str();
}

int TColorManager::getColorCount(const std::string& name) const {
    const TColor* tcolor = getTColor(name);
    return tcolor ? tcolor->getColorCount() : 0;
}

int TColorManager::setShaderProgram(const char* vertexSource, const char* fragmentSource) {
    if (!vertexSource || !fragmentSource || !*vertexSource || !*fragmentSource) return 0;
    GLProgram* program = GLProgram::createWithByteArrays(vertexSource, fragmentSource);
    if (!program) return 0;
    GLProgramCache* cache = GLProgramCache::getInstance();
    const bool replaces = cache->getGLProgram(ProgramKey::TEMPLATE_COLOR);
    cache->addGLProgram(program, ProgramKey::TEMPLATE_COLOR);
    return replaces ? 2 : 1;
}

}  // namespace engine

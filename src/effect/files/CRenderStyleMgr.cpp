#include "effect/files/CRenderStyleMgr.h"

#include "base/log.h"
#include "effect/drawing/EffectShaderCache.h"
#include "effect/files/CGetInfo.h"
#include "effect/files/readInBackground.h"

namespace engine {

static std::string pathOf(const std::string& name) {
    return FileUtils::getInstance()->fullPathForFilename(EffectShaderCache::getInstance()->getEffectResPath() + "rs/" +
                                                         name);
}

static CRenderStyle readStyle(const std::string& path, const std::string& text) {
    if (text.empty()) logError("ERROR:找不到rs文件 %s", path.c_str());
    CGetInfo input(text);
    const CRenderStyle style = CRenderStyle::read(input);
    input.logComplaint(path, true);
    return style;
}

CRenderStyleMgr* CRenderStyleMgr::getInstance() {
    static CRenderStyleMgr manager;
    return &manager;
}

const CRenderStyle* CRenderStyleMgr::findRenderStyle(const std::string& name) const {
    const auto found = _styles.find(name);
    return found == _styles.end() ? nullptr : &found->second;
}

const CRenderStyle* CRenderStyleMgr::GetRenderStyle(const std::string& name) {
    if (const CRenderStyle* style = findRenderStyle(name)) return style;
    const std::string path = pathOf(name);
    return &(_styles[name] = readStyle(path, FileUtils::getInstance()->getStringFromFile(path)));
}

void CRenderStyleMgr::LoadRenderStyleAsync(const std::string& name) {
    if (_styles.contains(name) || !_loading.insert(name).second) return;
    const std::string path = pathOf(name);
    readInBackground(
        path, [path](const std::string& text) { return readStyle(path, text); },
        [this, name](const CRenderStyle& style) {
            if (_loading.erase(name)) _styles.emplace(name, style);
        });
}

void CRenderStyleMgr::clear() {
    _styles.clear();
    _loading.clear();
}

}  // namespace engine

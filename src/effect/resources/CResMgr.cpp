#include "effect/resources/CResMgr.h"

#include "base/log.h"
#include "effect/files/EffectFileSettings.h"
#include "effect/files/readInBackground.h"

namespace engine {

static bool loadAtOnce(CEffectRes& resource) {
    auto content =
        resource.Load(FileUtils::getInstance()->getStringFromFile(resource.getName()), EffectFileSettings::current());
    if (content) resource.setContent(std::move(*content), false);
    return content.has_value();
}

static void loadInBackground(const RefPtr<CEffectRes>& resource) {
    // Only the main thread's half holds the resource, so that its textures never go on the worker.
    const auto parse = [&file = *resource, settings = EffectFileSettings::current()](const std::string& text) {
        return file.Load(text, settings);
    };
    readInBackground(resource->getName(), parse, [resource](std::optional<CEffectRes::Content> content) {
        if (resource->getState() == CEffectRes::FAILED) return;
        if (content) return resource->setContent(std::move(*content), true);
        logError("Error on CEffect Load async:%s!", resource->getName().c_str());
        resource->markFailed();
    });
}

CResMgr* CResMgr::getInstance() {
    // Never deleted: at the program's end there is no GL to give its textures back to.
    static auto* manager = new CResMgr;
    return manager;
}

CEffectRes* CResMgr::LoadEffectRes(const std::string& name, bool async, bool reversed) {
    CEffectRes* cached = findEffectRes(name, reversed);
    if (cached && cached->getState() != CEffectRes::FAILED) return cached;

    const auto resource = RefPtr<CEffectRes>::adopt(new CEffectRes(name, reversed));
    if (async) {
        loadInBackground(resource);
    } else if (!loadAtOnce(*resource)) {
        return nullptr;
    }
    return _resources[{name, reversed}] = resource;
}

CEffectRes* CResMgr::findEffectRes(const std::string& name, bool reversed) const {
    const auto found = _resources.find({name, reversed});
    return found == _resources.end() ? nullptr : found->second.get();
}

void CResMgr::addEffectRes(CEffectRes* resource) {
    if (resource) _resources.try_emplace({resource->getName(), resource->isReversed()}, resource);
}

CEffectRes& CResMgr::preload(const std::string& name, bool reversed) {
    CEffectRes* cached = findEffectRes(name, reversed);
    return cached ? *cached : *LoadEffectRes(name, true, reversed);
}

void CResMgr::removeUnusedEffectRes() {
    std::erase_if(_resources, [](const auto& entry) { return entry.second->getReferenceCount() == 1; });
}

void CResMgr::clear() {
    for (const auto& [key, resource] : _resources) {
        if (resource->getState() == CEffectRes::LOADING) resource->markFailed();
    }
    _resources.clear();
}

}  // namespace engine

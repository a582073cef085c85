#pragma once

#include <map>
#include <set>
#include <string>

#include "base/RefPtr.h"
#include "base/log.h"
#include "effect/files/CGetInfo.h"
#include "effect/files/EffectFileSettings.h"
#include "effect/files/readInBackground.h"

namespace engine {

/// Description files of one kind, each read once. A reader gets here only when it is whole: a worker fills one of its
/// own, and who can't wait for that reads the file itself. Main thread only.
template <typename Reader>
class DescriptionCache {
public:
    /// Null for one that isn't here, or has failed.
    Reader* find(const std::string& key) const {
        const auto found = _readers.find(key);
        return found == _readers.end() ? nullptr : found->second.get();
    }

    /// Drops what only the cache holds.
    void removeUnused() {
        std::erase_if(_readers,
                      [](const auto& entry) { return !entry.second || entry.second->getReferenceCount() == 1; });
    }

    /// Loads that are under way are dropped too.
    void clear() {
        _readers.clear();
        _loading.clear();
    }

protected:
    Reader* load(const std::string& key, const std::string& path) {
        if (Reader* cached = find(key)) return cached;
        const std::string text = FileUtils::getInstance()->getStringFromFile(path);
        const RefPtr<Reader> reader = parse(path, text, EffectFileSettings::current());
        if (reader) return _readers[key] = reader;
        logDebugError(text.empty() ? "%s not exists." : "load %s failed.", path.c_str());
        return nullptr;
    }

    /// Starts a load unless there was one, and tells whether it has ended. `failure` is the message for a damaged file.
    bool loadAsync(const std::string& key, const std::string& path, const char* failure) {
        if (_readers.contains(key)) return true;
        if (!_loading.insert(key).second) return false;
        const auto read = [=, settings = EffectFileSettings::current()](const std::string& text) {
            RefPtr<Reader> reader = parse(path, text, settings);
            if (!reader) logError(text.empty() ? "mod file:%s not exists." : failure, path.c_str());
            return reader;
        };
        readInBackground(path, read, [this, key](RefPtr<Reader> reader) {
            if (_loading.erase(key)) _readers.emplace(key, reader);
        });
        return false;
    }

private:
    static RefPtr<Reader> parse(const std::string& path, const std::string& text, const EffectFileSettings& settings) {
        CGetInfo input(text);
        const auto reader = RefPtr<Reader>::adopt(new Reader);
        const bool isRead = reader->Load(input, settings);
        input.logComplaint(path, isRead);
        return isRead ? reader : nullptr;
    }

    std::map<std::string, RefPtr<Reader>> _readers;  // Null where a load in the background has failed.
    std::set<std::string> _loading;
};

}  // namespace engine

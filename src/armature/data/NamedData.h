#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "base/RefPtr.h"

namespace engine::armature {

/// Data by name, where several files may bring the same name. The latest counts; when its file is unloaded, that of a
/// file that is still loaded comes back.
template <typename Data>
class NamedData {
public:
    Data* get(const std::string& name) const {
        const auto found = _entries.find(name);
        return found == _entries.end() ? nullptr : found->second.back().data.get();
    }
    void add(const std::string& name, RefPtr<Data> data, const std::string& file) {
        removeOfFile(name, file);
        _entries[name].push_back({file, std::move(data)});
    }
    /// Whichever files brought it.
    bool remove(const std::string& name) { return _entries.erase(name) > 0; }
    void removeOfFile(const std::string& name, const std::string& file) {
        const auto found = _entries.find(name);
        if (found == _entries.end()) return;
        std::erase_if(found->second, [&](const Entry& entry) { return entry.file == file; });
        if (found->second.empty()) _entries.erase(found);
    }
    void clear() { _entries.clear(); }

private:
    struct Entry {
        std::string file;
        RefPtr<Data> data;
    };

    std::unordered_map<std::string, std::vector<Entry>> _entries;
};

}  // namespace engine::armature

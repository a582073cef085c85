#pragma once

#include <unordered_map>
#include <vector>

#include "base/RefPtr.h"

namespace engine {

/// A hash map that retains its values.
template <typename K, typename V>
class Map {
public:
    // V is a pointer type, as in Map<std::string, Texture2D*>.
    using Object = std::remove_pointer_t<V>;
    using Table = std::unordered_map<K, RefPtr<Object>>;
    using iterator = typename Table::iterator;
    using const_iterator = typename Table::const_iterator;

    iterator begin() { return _table.begin(); }
    iterator end() { return _table.end(); }
    const_iterator begin() const { return _table.begin(); }
    const_iterator end() const { return _table.end(); }
    ssize_t size() const { return static_cast<ssize_t>(_table.size()); }
    bool empty() const { return _table.empty(); }

    /// Null when the key is unknown.
    V at(const K& key) const {
        const auto found = _table.find(key);
        return found == _table.end() ? nullptr : found->second.get();
    }
    iterator find(const K& key) { return _table.find(key); }
    const_iterator find(const K& key) const { return _table.find(key); }
    std::vector<K> keys() const {
        std::vector<K> result;
        result.reserve(_table.size());
        for (const auto& [key, value] : _table) result.push_back(key);
        return result;
    }

    void insert(const K& key, V value) { _table.insert_or_assign(key, RefPtr<Object>(value)); }
    iterator erase(const_iterator position) { return _table.erase(position); }
    size_t erase(const K& key) { return _table.erase(key); }
    void clear() {
        Table table;
        table.swap(_table);
    }

private:
    Table _table;
};

}  // namespace engine

#pragma once

#include <list>

namespace engine {

/// Records of particles, those in use in the order of their birth. They go between two lists and never move in memory.
template <typename Record>
class ParticlePool {
public:
    using Records = std::list<Record>;

    ParticlePool() = default;
    ParticlePool(const ParticlePool&) = delete;
    ParticlePool& operator=(const ParticlePool&) = delete;

    /// One more free record.
    Record& addData() { return _free.emplace_back(); }
    /// Takes the record that has been free the longest into use; null when there is none.
    Record* createData() {
        if (_free.empty()) return nullptr;
        _active.splice(_active.end(), _free, _free.begin());
        return &_active.back();
    }
    void lockAllData() {
        _free.splice(_free.end(), _leaving);
        _free.splice(_free.end(), _active);
        _cursor = _active.end();
    }
    void removeAllData() {
        lockAllData();
        _free.clear();
    }
    Records& getActiveDataList() { return _active; }
    const Records& getActiveDataList() const { return _active; }
    const Records& getUnActiveDataList() const { return _free; }

    // A walk over the records in use. It also comes to those that are taken into use on the way.
    Record* getFirst() {
        _cursor = _active.end();
        return getNext();
    }
    Record* getNext() {
        _free.splice(_free.end(), _leaving);
        const auto next = _cursor == _active.end() ? _active.begin() : std::next(_cursor);
        if (next == _active.end()) return nullptr;
        _cursor = next;
        return &*next;
    }
    /// Takes the record at which the walk stands out of use. It is handed out again only once the walk has gone on.
    void lockLatestData() {
        const auto leaving = _cursor;
        _cursor = leaving == _active.begin() ? _active.end() : std::prev(leaving);
        _leaving.splice(_leaving.end(), _active, leaving);
    }

private:
    Records _active;
    Records _leaving;
    Records _free;
    /// The end stands for the place before the first.
    typename Records::iterator _cursor = _active.end();
};

}  // namespace engine

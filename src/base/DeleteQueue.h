#pragma once

#include <mutex>
#include <vector>

namespace engine {

class Ref;

/// Objects whose last reference went during this frame. The Director empties it after the pool is cleared.
class DeleteQueue {
public:
    static DeleteQueue& getInstance();

    /// Any thread. What the main thread adds while flushing is deleted at once.
    void add(Ref* object);
    void flush();

    /// While set, objects are deleted the moment their count reaches zero.
    bool isFlushing() const { return _flushing; }
    void setFlushing(bool flushing) { _flushing = flushing; }
    size_t size() const { return _objects.size(); }

private:
    void takeFromWorkers();

    std::vector<Ref*> _objects;
    bool _flushing = false;
    std::mutex _mutex;
    std::vector<Ref*> _fromWorkers;
};

}  // namespace engine

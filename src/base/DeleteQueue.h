#pragma once

#include <mutex>
#include <vector>

namespace engine {

class Ref;

/// Objects whose last reference went during this frame. The Director empties it after the pool is cleared.
class DeleteQueue {
public:
    static DeleteQueue& getInstance();

    /// Any thread. The object's wrapper is cut off as soon as the main thread has the object.
    void add(Ref* object);
    void flush();
    size_t size() const { return _objects.size(); }

    /// While set, what the main thread adds is deleted at once.
    bool isFlushing() const { return _flushing; }
    void setFlushing(bool flushing) { _flushing = flushing; }

    /// A stretch of code in which objects are deleted the moment their count reaches zero.
    class ImmediateSection {
    public:
        ImmediateSection() : _before(getInstance().isFlushing()) { getInstance().setFlushing(true); }
        ~ImmediateSection() { getInstance().setFlushing(_before); }
        ImmediateSection(const ImmediateSection&) = delete;
        ImmediateSection& operator=(const ImmediateSection&) = delete;

    private:
        const bool _before;
    };

private:
    /// False when the object was here before.
    static bool condemn(Ref* object);
    void takeFromWorkers();

    std::vector<Ref*> _objects;
    bool _flushing = false;
    std::mutex _mutex;
    std::vector<Ref*> _fromWorkers;
};

}  // namespace engine

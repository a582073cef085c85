#pragma once

#include <algorithm>
#include <vector>

namespace engine {

/// The cells that a search has still to look at, the most promising first. A heap of its own, because the order of
/// equals decides the route, and the standard library's differs from one make to the next.
class OpenList {
public:
    struct Entry {
        float key;
        int x;  // Of equal keys, the one further left comes first.
        int item;

        bool comesAfter(const Entry& other) const { return key > other.key || (key == other.key && x > other.x); }
    };

    bool empty() const { return _heap.empty(); }

    void push(const Entry& entry) {
        size_t place = _heap.size();
        _heap.push_back(entry);
        for (; place > 0 && _heap[(place - 1) / 2].comesAfter(entry); place = (place - 1) / 2) {
            _heap[place] = _heap[(place - 1) / 2];
        }
        _heap[place] = entry;
    }

    /// Takes the first entry out and gives its item.
    int pop() {
        const int first = _heap.front().item;
        const Entry last = _heap.back();
        const size_t size = _heap.size() - 1;
        size_t place = 0;
        for (size_t child = 1; child < size; child = 2 * place + 1) {
            if (child + 1 < size && _heap[child].comesAfter(_heap[child + 1])) ++child;
            if (_heap[child].comesAfter(last)) break;
            _heap[place] = _heap[child];
            place = child;
        }
        _heap[place] = last;
        _heap.pop_back();
        return first;
    }

private:
    std::vector<Entry> _heap;
};

}  // namespace engine

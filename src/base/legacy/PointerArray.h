#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

namespace engine {

/// The older growable array under ccArray and ccCArray. It grows by doubling and shrinks only when asked. Whether it
/// counts references is up to the type of its slots.
template <typename Slot>
class PointerArray {
public:
    std::vector<Slot> items;

    /// 0 stands for 7.
    explicit PointerArray(int64_t capacity) { items.reserve(capacity ? capacity : 7); }
    ~PointerArray() { removeAll(); }
    PointerArray(const PointerArray&) = delete;
    PointerArray& operator=(const PointerArray&) = delete;

    int64_t count() const { return static_cast<int64_t>(items.size()); }
    int64_t capacity() const { return static_cast<int64_t>(items.capacity()); }
    void doubleCapacity() { items.reserve(items.capacity() * 2); }
    void ensureExtraCapacity(int64_t extra) {
        while (capacity() < count() + extra) doubleCapacity();
    }
    void shrink() {
        items.shrink_to_fit();
        items.reserve(1);
    }

    /// -1 when it isn't in here.
    int64_t indexOf(const void* item) const {
        const auto found = std::find(items.begin(), items.end(), item);
        return found == items.end() ? -1 : found - items.begin();
    }
    bool contains(const void* item) const { return indexOf(item) >= 0; }

    void append(Slot item) { items.push_back(std::move(item)); }
    void appendAll(const PointerArray& other) {
        for (int64_t i = 0, count = other.count(); i < count; ++i) append(other.items[i]);
    }
    void insert(Slot item, int64_t index) { items.insert(items.begin() + index, std::move(item)); }

    // An item leaves the array before its slot lets go of it: what that sets off may look in here.

    /// Gives the item's slot to the caller.
    Slot take(int64_t index) {
        const Slot item = std::move(items[index]);
        items.erase(items.begin() + index);
        return item;
    }
    /// Moves the last item into the hole.
    void fastRemove(int64_t index) {
        std::swap(items[index], items.back());
        take(count() - 1);
    }
    void remove(const void* item) {
        const int64_t index = indexOf(item);
        if (index >= 0) take(index);
    }
    /// From the last to the first.
    void removeAll() {
        while (!items.empty()) take(count() - 1);
    }
    // The copies of the unwanted items also keep them alive until this array is whole again.

    /// The first occurrence of each item of the other array.
    void removeEach(const PointerArray& other) {
        const std::vector<Slot> unwanted = other.items;
        for (const Slot& item : unwanted) remove(item);
    }
    /// Every occurrence of every item of the other array.
    void removeEvery(const PointerArray& other) {
        const std::vector<Slot> unwanted = other.items;
        std::erase_if(items, [&](const Slot& item) { return std::ranges::find(unwanted, item) != unwanted.end(); });
    }
};

}  // namespace engine

#include "renderer/commands/RenderQueue.h"

#include <algorithm>

namespace engine {

/// Mostly the order stands already, and looking is cheaper than sorting. Equal commands stay as they came, so that
/// they don't flicker.
template <typename Before>
static void sortStably(RenderQueue::Commands& commands, Before before) {
    if (!std::is_sorted(commands.begin(), commands.end(), before)) {
        std::stable_sort(commands.begin(), commands.end(), before);
    }
}

void RenderQueue::sort() {
    const auto lowerOrder = [](auto* a, auto* b) { return a->globalOrder < b->globalOrder; };
    const auto nearer = [](auto* a, auto* b) { return a->depth < b->depth; };
    const auto farther = [](auto* a, auto* b) { return a->depth > b->depth; };
    sortStably(_groups[NEGATIVE_ORDER], lowerOrder);
    sortStably(_groups[POSITIVE_ORDER], lowerOrder);
    sortStably(_groups[OPAQUE_3D], nearer);
    sortStably(_groups[TRANSPARENT_3D], farther);
    sortStably(_groups[NO_DEPTH_TEST_3D], farther);
}

void RenderQueue::clear() {
    for (Commands& commands : _groups) commands.clear();
}

size_t RenderQueue::size() const {
    size_t count = 0;
    for (const Commands& commands : _groups) count += commands.size();
    return count;
}

}  // namespace engine

#pragma once

#include <array>
#include <cstddef>
#include <vector>

namespace engine {

class RenderCommand;

/// Commands that wait to be drawn, in six groups that are drawn one after the other.
class RenderQueue {
public:
    // The names tell what is filed there; 3D has a global order of 0.
    enum Group { NEGATIVE_ORDER, OPAQUE_3D, TRANSPARENT_3D, ZERO_ORDER, POSITIVE_ORDER, NO_DEPTH_TEST_3D, GROUP_COUNT };
    static constexpr Group drawingOrder[] = {NEGATIVE_ORDER, OPAQUE_3D,        TRANSPARENT_3D,
                                             ZERO_ORDER,     NO_DEPTH_TEST_3D, POSITIVE_ORDER};
    using Commands = std::vector<RenderCommand*>;

    void push_back(RenderCommand* command);
    void sort();
    void clear();
    size_t size() const;
    const Commands& getGroup(Group group) const { return _groups[group]; }

private:
    std::array<Commands, GROUP_COUNT> _groups;
};

}  // namespace engine

#pragma once

#include <array>
#include <cstddef>
#include <vector>

#include "renderer/commands/RenderCommand.h"

namespace engine {

/// Commands that wait to be drawn, in six groups that are drawn one after the other.
class RenderQueue {
public:
    // The names tell what is filed there; 3D has a global order of 0.
    enum Group { NEGATIVE_ORDER, OPAQUE_3D, TRANSPARENT_3D, ZERO_ORDER, POSITIVE_ORDER, NO_DEPTH_TEST_3D, GROUP_COUNT };
    static constexpr Group drawingOrder[] = {NEGATIVE_ORDER, OPAQUE_3D,        TRANSPARENT_3D,
                                             ZERO_ORDER,     NO_DEPTH_TEST_3D, POSITIVE_ORDER};
    using Commands = std::vector<RenderCommand*>;

    void push_back(RenderCommand* command) { _groups[groupOf(*command)].push_back(command); }
    void sort();
    void clear();
    size_t size() const;
    const Commands& getGroup(Group group) const { return _groups[group]; }

private:
    static Group groupOf(const RenderCommand& command) {
        if (command.globalOrder < 0) return NEGATIVE_ORDER;
        if (command.globalOrder > 0) return POSITIVE_ORDER;
        if (command.noDepthTest) return NO_DEPTH_TEST_3D;
        if (command.is3D) return command.transparent ? TRANSPARENT_3D : OPAQUE_3D;
        return ZERO_ORDER;
    }

    std::array<Commands, GROUP_COUNT> _groups;
};

}  // namespace engine

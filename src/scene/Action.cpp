#include "scene/Action.h"

namespace engine {

std::string Action::description() const {
    return "<Action | Tag = " + std::to_string(_tag);
}

}  // namespace engine

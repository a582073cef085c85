#pragma once

#include "scene/Node.h"

namespace engine {

/// A node as large as the window.
class Layer : public Node {
public:
    static Layer* create();
    bool init() override;
    std::string getDescription() const override;

protected:
    Layer();
};

}  // namespace engine

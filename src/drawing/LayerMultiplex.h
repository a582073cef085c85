#pragma once

#include <vector>

#include "drawing/Layer.h"

namespace engine {

/// Owns several layers and shows one of them.
class LayerMultiplex : public Layer {
public:
    /// Shows the first one, if there is any.
    static LayerMultiplex* create(const std::vector<Layer*>& layers = {});
    ~LayerMultiplex() override;
    std::string getDescription() const override;

    void addLayer(Layer* layer) { _layers.emplace_back(layer); }
    /// A number that names no layer changes nothing.
    void switchTo(int number);
    /// Gives the layer that was shown up.
    void switchToAndReleaseMe(int number);

private:
    std::vector<RefPtr<Layer>> _layers;
    size_t _shown = 0;
};

}  // namespace engine

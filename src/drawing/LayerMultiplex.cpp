#include "drawing/LayerMultiplex.h"

#include "base/autoreleased.h"

namespace engine {

LayerMultiplex* LayerMultiplex::create(const std::vector<Layer*>& layers) {
    auto* multiplex = autoreleased(new LayerMultiplex);
    multiplex->init();
    for (Layer* layer : layers) multiplex->addLayer(layer);
    if (!layers.empty()) multiplex->addChild(layers.front());
    return multiplex;
}

LayerMultiplex::~LayerMultiplex() {
    for (const auto& layer : _layers) {
        if (layer) layer->cleanup();
    }
}

std::string LayerMultiplex::getDescription() const {
    return "<LayerMultiplex | Tag = " + std::to_string(_tag) + ", Layers = " + std::to_string(getChildrenCount());
}

void LayerMultiplex::switchTo(int number) {
    const auto next = static_cast<size_t>(number);
    if (next >= _layers.size() || !_layers[next]) return;
    const RefPtr<Layer> layer = _layers[next];
    if (_shown < _layers.size() && _layers[_shown]) removeChild(_layers[_shown], true);
    _shown = next;
    addChild(layer);
}

void LayerMultiplex::switchToAndReleaseMe(int number) {
    const size_t before = _shown;
    switchTo(number);
    if (before != _shown) _layers[before] = nullptr;
}

}  // namespace engine
